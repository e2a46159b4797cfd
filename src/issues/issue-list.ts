import type { GraphqlExecutor } from '../api/graphql-executor';
import {
  PosDeviceIssueListDocument,
  PosResolveDeviceIssueDocument,
  PosResolveDeviceIssuesDocument,
  type DeviceIssueReport,
} from '../api/operations/tills/device-issues';
import { DeviceIssueAudience } from '../api/schema-enums';
import { messageOf } from '../domain/message-of';
import { log } from '../platform/log';
import type { LocalDb } from '../store/local-db';
import { readSelectedLocationId, readSelectedTerminalId } from '../store/settings/session-choice';
import { writeSetting } from '../store/settings/settings';
import { Observed } from '../ui/kit/observed';
import { serverOpenIssuesKey } from './open-issues';

interface IssueListState {
  /** Null before the cloud has told them. */
  issues: readonly DeviceIssueReport[] | null;
  error: string | null;
}

/** The issues of this till that the cloud holds open, and how somebody closes them there. */
export class IssueList {
  readonly state = new Observed<IssueListState>({ issues: null, error: null });
  private readonly db: LocalDb;
  private readonly executor: GraphqlExecutor;
  private readonly locationId: string | null;
  private readonly terminalId: string | null;
  private readonly countKey: string | null;

  constructor(db: LocalDb, executor: GraphqlExecutor) {
    this.db = db;
    this.executor = executor;
    this.locationId = readSelectedLocationId(db);
    this.terminalId = readSelectedTerminalId(db);
    this.countKey = serverOpenIssuesKey(db);
  }

  private fail(words: string, error: unknown, text: string): void {
    log.warn(words, messageOf(error));
    this.state.set({ ...this.state.get(), error: text });
  }

  async load(): Promise<void> {
    const { db, executor, locationId, terminalId, countKey } = this;
    if (locationId === null) return;
    try {
      const { deviceIssues } = await executor.execute(PosDeviceIssueListDocument, { locationId, terminalId });
      if (countKey !== null) writeSetting(db, countKey, String(deviceIssues.length));
      this.state.set({ issues: deviceIssues, error: null });
    } catch (error) {
      this.fail('anomalie: elenco non letto', error, 'Serve la rete per vedere e risolvere le anomalie.');
    }
  }

  resolve = (id: string): Promise<void> =>
    this.change((locationId) => this.executor.execute(PosResolveDeviceIssueDocument, { input: { locationId, id } }));

  resolveAll = (): Promise<void> =>
    this.change((locationId) =>
      this.executor.execute(PosResolveDeviceIssuesDocument, {
        input: {
          locationId,
          ...(this.terminalId !== null && { terminalId: this.terminalId }),
          audience: DeviceIssueAudience.Restaurant,
          keepStuckCommands: true,
        },
      }),
    );

  private async change(send: (locationId: string) => Promise<unknown>): Promise<void> {
    if (this.locationId === null) return;
    try {
      await send(this.locationId);
    } catch (error) {
      const text = 'Risoluzione non riuscita: controlla la rete e riprova.';
      return this.fail('anomalie: risoluzione non riuscita', error, text);
    }
    await this.load();
  }
}
