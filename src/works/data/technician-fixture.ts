/*
 * Puts a phone and a cloud together in one process for tests: an in-memory database with its
 * gestures and sender, and a cloud that is called directly. Operations go through `execute` and
 * uploads through `postForm`; both record the call and ask `faults` what goes wrong, before or
 * after the cloud has done its part. A test may change `active`, `signedOut` and `faults` along
 * the way, since they are consulted at each call.
 */
import { openAsBlob } from 'node:fs';
import { createCloud } from '../../../dev/cloud/cloud';
import { osteria } from '../../../dev/cloud/demo/osteria';
import { executorAs } from '../../../dev/cloud/executor-as';
import { createFaults, UPLOAD, type Fault } from '../../../dev/cloud/faults';
import { receiveUpload } from '../../../dev/cloud/files/receive-upload';
import { GraphqlRequestError, type GraphqlCallOptions, type OperationDocument } from '../../api/graphql-executor';
import { operationText } from '../../api/operation-text';
import { PosFieldWorkDocument } from '../../api/operations/works/field-works';
import type { FieldWork } from '../../domain/works/field-work';
import { documentFiles } from '../../platform/documents';
import type { DocumentFiles, FormPost } from '../../platform/documents/documents';
import { FailingDisk } from '../../store/db/failing-disk-fixture';
import { openTillDb } from '../../store/db/open-till';
import { flaggedCommands, readCommand } from '../../sync/outbox/queue/outbox-queries';
import type { CommandSender } from '../../sync/send/command-sender';
import { sendAll, sendMediaUploads } from '../../sync/send/send-passes';
import { createWorkGestures } from './gestures/work-gestures';
import { writeFieldMediaBase64 } from './media/field-media-files';
import { pullFieldWorks } from './pull/pull-field-works';
import { workCommandSender } from './send/send-work-command';
import { readFieldWork } from './store/field-works';

export const PORTO = 'porto';

/** A technician's phone and the cloud, in one process: what `faults` says goes wrong between them. */
export function openPhoneWithCloud(userId = 'bruno', cloud = createCloud(osteria()), disk = new FailingDisk()) {
  const db = openTillDb(':memory:', undefined, disk.open);
  const faults = createFaults();
  const calls: { operation: string; options: GraphqlCallOptions }[] = [];
  const posts: FormPost[] = [];
  // An object rather than a plain string, so that the functions below see it when a test puts
  // another user on the phone.
  const active = { userId };
  /** Whose sessions the cloud has ended. */
  const signedOut = new Set<string>();

  async function execute<Data, Variables>(
    document: OperationDocument<Data, Variables>,
    variables?: Variables,
    options: GraphqlCallOptions = {},
  ): Promise<Data> {
    const text = operationText(document);
    calls.push({ operation: /(?:query|mutation) (\w+)/.exec(text)![1]!, options });
    const fault = faults.of(text);
    breakBefore(fault);
    // `signerToken` hands out the signer's id as the token, so a call that brings one is made as
    // that signer, and others as whoever is active.
    const caller = (await options.auth?.getIdToken()) ?? active.userId;
    const answer = await executorAs(cloud, caller).execute(document, variables, options);
    // The cloud has carried the operation out by now and only the answer is lost, so a second
    // sending meets whatever the first one changed.
    if (fault?.kind === 'lost') throw new GraphqlRequestError('no answer within 20000ms', { timedOut: true });
    return answer;
  }

  const files: DocumentFiles = {
    ...documentFiles,
    async postForm(post) {
      // Recorded before a fault can strike, so `posts` also holds uploads that never arrived.
      posts.push(post);
      const fault = faults.of(UPLOAD);
      // Answers with the status alone; the cloud doesn't see the file.
      if (fault?.kind === 'status') return fault.status;
      breakBefore(fault);
      const form = new FormData();
      for (const { name, value } of post.fields) form.append(name, value);
      form.append('file', await openAsBlob(new URL(post.file.uri)), post.file.name);
      // Wrapping the form in a `Response` has the platform encode it as multipart and supply the
      // content type with its boundary, which `receiveUpload` is given.
      const sent = new Response(form);
      const body = new Uint8Array(await sent.arrayBuffer());
      const status = await receiveUpload(cloud, sent.headers.get('content-type')!, body);
      // The phone sees the same error as for a cut connection, though the cloud has already
      // handled the upload.
      if (fault?.kind === 'lost') throw new TypeError('Network request failed');
      return status;
    },
  };

  const sender: CommandSender = {
    execute,
    signerToken: async (signer) =>
      signedOut.has(signer) ? { status: 'noSession' } : { status: 'ok', idToken: signer },
    activeUserId: () => active.userId,
    sendWork: workCommandSender(files),
  };
  const gestures = createWorkGestures({ db, locationId: PORTO, businessId: 'levante', now: () => new Date() });

  return {
    db,
    cloud,
    faults,
    calls,
    posts,
    active,
    signedOut,
    files,
    sender,
    gestures,

    pull: () =>
      pullFieldWorks({
        db,
        execute,
        files,
        locationId: PORTO,
        timeZone: 'Europe/Rome',
        assets: true,
        now: () => new Date(),
        activeUserId: () => active.userId,
        onResumed: () => {},
      }),

    /** Sends until nothing can leave any more. */
    async sendAllThereIs(): Promise<void> {
      // Starts at 1 so that there is at least one round. Each round sends uploads before commands,
      // and the loop ends after one that neither sent, flagged nor parked anything.
      for (let sent = 1; sent > 0;) {
        const tallies = [await sendMediaUploads(sender, db), await sendAll(sender, db)];
        sent = tallies.reduce((total, tally) => total + tally.sent + tally.flagged + tally.parked, 0);
      }
    },

    /** Takes a picture and has it uploaded. */
    async shoot(workId: string, content = 'foto'): Promise<string> {
      // `btoa` takes only characters up to U+00FF and throws on others, such as '€', so `content`
      // has to keep to those.
      const stored = (await writeFieldMediaBase64(btoa(content), 'jpg'))!;
      const media = { contentType: 'image/jpeg', assetType: 'CHECKLIST_PHOTO', size: stored.size } as const;
      return gestures.attachMedia({ workId, localUri: stored.uri, ...media });
    },

    onPhone: (workId: string): FieldWork => readFieldWork(db, workId)!,
    // Asks as `nadia` whoever is on the phone, and goes past `execute`, so that faults don't touch
    // it and `calls` doesn't show it.
    inCloud: async (workId: string): Promise<FieldWork> =>
      (await executorAs(cloud, 'nadia').execute(PosFieldWorkDocument, { locationId: PORTO, id: workId })).work!,
    /** The rules that hold commands up. */
    stuck: () => flaggedCommands(db).map(({ kind, rule }) => [kind, rule]),
    stateOf: (commandId: string) => readCommand(db, commandId)?.state,
  };
}

export type PhoneWithCloud = ReturnType<typeof openPhoneWithCloud>;

/**
 * Raises the faults that strike before the cloud does anything. Other kinds pass through, among
 * them `lost`, which the callers raise themselves once the cloud has done its part.
 */
function breakBefore(fault: Fault | null): void {
  if (fault?.kind === 'cut') throw new TypeError('Network request failed');
  if (fault?.kind !== 'refused') return;
  // All of the fault but its kind travels as the error's extensions, as details of the refusal.
  const { kind: _, ...extensions } = fault;
  throw new GraphqlRequestError('refused', { serverAnswered: true, code: fault.code, extensions });
}
