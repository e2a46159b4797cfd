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
import { diskTextOr } from '../store/db/disk-error';
import type { LocalDb } from '../store/local-db';
import { readSelectedLocationId, readSelectedTerminalId } from '../store/settings/session-choice';
import { writeSetting } from '../store/settings/settings';
import { AUTO_DISCARDED_RULE } from '../sync/outbox/queue/command-state';
import { askedAgain } from '../ui/asked-again';
import { Observed } from '../platform/observed';
import { collectIssues, isReportedHere, type DeviceIssue } from './collect-issues';
import { serverOpenIssuesKey } from './open-issues';

interface ListedIssue extends DeviceIssueReport {
  /**
   * "over": nothing is stuck behind it any more; somebody has read it, and it can go. "stuckElsewhere": another device that
   * works as this till, or for it, has reported it and alone knows when it is over.
   */
  standing: 'over' | 'stuckElsewhere' | 'stuckHere';
}

const OTHERS_CAME = 'Intanto l’elenco è cambiato: rileggilo, poi riprova.';

interface IssueListState {
  /** Null before the cloud has told them. */
  issues: readonly ListedIssue[] | null;
  error: string | null;
}

/** What is open on this till: what the cloud knows of it, and what it is yet to hear. */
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
    const issues = this.state.get().issues ?? listed([], unknown(collectIssues(this.db)));
    this.state.set({ issues, error: diskTextOr(error, text) });
  }

  private async read(locationId: string): Promise<void> {
    const { db, executor, terminalId, countKey } = this;
    const { deviceIssues } = await executor.execute(PosDeviceIssueListDocument, { locationId, terminalId });
    if (countKey !== null) writeSetting(db, countKey, String(deviceIssues.length));
    const isElsewhere = (issue: DeviceIssueReport) => isStuckElsewhere(db, issue);
    this.state.set({ issues: listed(deviceIssues, collectIssues(db), isElsewhere), error: null });
  }

  async load(): Promise<void> {
    if (this.locationId === null) return;
    try {
      await this.read(this.locationId);
    } catch (error) {
      this.fail('anomalie: elenco non letto', error, 'Serve la rete per risolverle: vedi solo quelle di questa cassa.');
    }
  }

  resolve = (id: string): Promise<void> =>
    this.change((locationId) => this.executor.execute(PosResolveDeviceIssueDocument, { input: { locationId, id } }));

  resolveAll = (): Promise<void> =>
    this.change(async (locationId) => {
      const idsNow = () => this.state.get().issues?.map(({ id }) => id);
      const seen = idsNow();
      await this.read(locationId);
      // The cloud would take those along that nobody here has read.
      if (askedAgain(seen, idsNow())) return OTHERS_CAME;
      const issues = this.state.get().issues ?? [];
      // The cloud spares the commands that are stuck, and nothing else that is.
      if (issues.some(({ standing, kind }) => standing !== 'over' && kind !== 'command_rejected')) {
        for (const { id } of issues.filter(({ standing }) => standing === 'over')) {
          await this.executor.execute(PosResolveDeviceIssueDocument, { input: { locationId, id } });
        }
        return null;
      }
      await this.executor.execute(PosResolveDeviceIssuesDocument, {
        input: {
          locationId,
          ...(this.terminalId !== null && { terminalId: this.terminalId }),
          audience: DeviceIssueAudience.Restaurant,
          keepStuckCommands: true,
        },
      });
      return null;
    });

  /** `send` may answer what is to be said. */
  private async change(send: (locationId: string) => Promise<unknown>): Promise<void> {
    if (this.locationId === null) return;
    let told: unknown;
    try {
      told = await send(this.locationId);
    } catch (error) {
      const text = 'Risoluzione non riuscita: controlla la rete e riprova.';
      return this.fail('anomalie: risoluzione non riuscita', error, text);
    }
    await this.load();
    if (typeof told === 'string') this.state.patch({ error: told });
  }
}

/** Out of reach, the cloud is as good as having heard of none. */
const unknown = (here: readonly DeviceIssue[]) => here.map((issue) => ({ ...issue, reportedAt: null }));

/** Only the device that reported it knows when it is over, unless it merely tells of something. */
const isStuckElsewhere = (db: LocalDb, { id, code }: DeviceIssueReport): boolean =>
  code !== AUTO_DISCARDED_RULE && !isReportedHere(db, id);

/** The cloud's list, and behind it what it hasn't heard of. What is still in trouble here isn't solved by saying so. */
function listed(
  told: readonly DeviceIssueReport[],
  here: readonly DeviceIssue[],
  isElsewhere: (issue: DeviceIssueReport) => boolean = () => false,
): ListedIssue[] {
  const stuck = new Set(here.filter(({ isOver }) => !isOver).map(({ id }) => id));
  const known = new Set(told.map(({ id }) => id));
  const standingOf = (issue: DeviceIssueReport) =>
    stuck.has(issue.id) ? 'stuckHere' : isElsewhere(issue) ? 'stuckElsewhere' : 'over';
  return [
    ...told.map((issue) => ({ ...issue, standing: standingOf(issue) }) as const),
    ...here
      .filter(({ id, reportedAt }) => reportedAt === null && !known.has(id))
      .map((issue) => ({ ...issue, standing: 'stuckHere' as const })),
  ];
}
