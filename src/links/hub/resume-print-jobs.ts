import { hubService } from './hub';

/** Takes up the jobs that waited for what the till has just downloaded. */
export const resumePrintJobs = () => hubService.runHubCommandLocally({ type: 'fetch_receipts' });
