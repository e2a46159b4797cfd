/*
 * Opens a simulated cloud with demo data at a fixed time and sends it operations as a given
 * person. The three askers share one function and differ in what they take from the answer: the
 * root field, the refusal or the work. The clock is a variable that the cloud reads through a
 * function, so daysPass also moves the time of a cloud that is already open.
 */
import type { DocumentNode } from 'graphql';
import type { OperationDocument } from '../../../src/api/graphql-executor';
import { PosWorkDocument, type RemoteWork } from '../../../src/api/operations/works/works';
import { askAs } from '../ask-as';
import { systemClock } from '../clock';
import { createCloud } from '../cloud';
import { osteria } from '../demo/osteria';

const OPENING = Date.parse('2026-03-06T09:00:00.000Z');

/** A Friday morning in March, with technicians on the road and the office at its desk. */
export function openWorkday() {
  let now = OPENING;
  const cloud = createCloud(osteria(undefined, OPENING), { ...systemClock, now: () => now });

  // The variables come after the location, so a test may name another one.
  const ask = (who: string, document: DocumentNode, variables: object) =>
    askAs(cloud, who)<Record<string, unknown>, object>(document, { locationId: 'porto', ...variables });

  return {
    cloud,

    /** The answer's root field. */
    done<Answer>(who: string, document: OperationDocument<Record<string, Answer>, never>, variables: object): Answer {
      const { data, refusal } = ask(who, document, variables);
      if (!data) throw new Error(JSON.stringify(refusal));
      return Object.values(data)[0] as Answer;
    },

    /** Why the cloud won't; undefined when it did. */
    refusalOf: (who: string, document: DocumentNode, variables: object) => ask(who, document, variables).refusal,

    work: (id: string, who = 'nadia') => ask(who, PosWorkDocument, { id }).data!.work as RemoteWork,

    daysPass(days: number): void {
      // Negative days go back.
      now += days * 24 * 60 * 60 * 1000;
    },
  };
}

export type Workday = ReturnType<typeof openWorkday>;
