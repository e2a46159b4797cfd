import { Pill } from '../../ui/pages/pill';

/** On a kind of course whose every marker was called. */
export const SentBadge = () => <Pill label="mandato" tone="success" />;
