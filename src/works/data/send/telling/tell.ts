import type { WorkSending } from '../refused';
import { WORK_TRANSPORTS, type WorkCommandKind } from '../work-transports';

/** Tells the cloud of a command just as it stands. */
export async function tell({ sender, command, variables, options }: WorkSending): Promise<'came about'> {
  const transport = WORK_TRANSPORTS[command.kind as Exclude<WorkCommandKind, 'uploadWorkMedia'>];
  await sender.execute(transport, variables, options);
  return 'came about';
}
