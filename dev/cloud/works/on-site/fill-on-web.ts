/*
 * Gives sample photos and signatures to the required checklist fields of a work that lack an
 * answer. saveOnWeb picks the works from a page's path and hands them to fillOnWeb, which walks
 * the checklist groups, stores a file through sampleFile and puts the returned id into an answer.
 * Answers that exist are left as they are, so a second run adds none.
 */
import type { Cloud } from '../../cloud';
import type { WorkRecord } from '../records';
import { answerId, answerTo, checklistsOf, WHOLE_WORK, type AnswerSubject } from './checklists';

type Office = Pick<Cloud, 'clock' | 'state'>;

/**
 * Keyed by the kind of field; sampleFile wraps the drawing in an svg element of 100 by 100.
 */
const SAMPLES = {
  PHOTO: { contentType: 'image/svg+xml', drawing: '<circle cx="50" cy="50" r="40" fill="silver"/>' },
  SIGNATURE: {
    contentType: 'image/svg+xml',
    drawing: '<path d="M5 60 Q30 0 40 60 T95 40" fill="none" stroke="black"/>',
  },
} as const;

/** What the office's own page of a work is for: it gives the photos and signatures that no phone asks for. */
export function fillOnWeb(office: Office, work: WorkRecord): void {
  const { state, clock } = office;
  for (const { template, perAsset, serviceIds } of checklistsOf(state, work)) {
    // A group asked per asset is filled for the assets of its services, scanned or not. Other
    // groups are filled once, for the work as a whole.
    const subjects: readonly AnswerSubject[] = perAsset
      ? work.assets.filter(({ serviceId }) => serviceId !== null && serviceIds.includes(serviceId))
      : [WHOLE_WORK];
    for (const { assetId, serviceId } of subjects) {
      for (const field of template.fields) {
        const { id: fieldId, kind } = field;
        // Rebuilt from the two ids, because the subject is spread into the answer and a work's
        // asset carries more than these.
        const subject = { assetId, serviceId };
        if (kind !== 'PHOTO' && kind !== 'SIGNATURE') continue;
        // Tested before a file is made, so no file is stored for a field that needs none.
        if (!field.required || answerTo(state, work.id, subject, fieldId)) continue;
        const key = sampleFile(office, kind);
        // A photo field holds a list of file ids, a signature a single one.
        const value = kind === 'PHOTO' ? [key] : key;
        const id = answerId(work.id, subject, fieldId);
        // The question is stored along with its answer, which is what answeredFields and the range
        // check read later.
        state.checklistAnswers.put({ id, workId: work.id, ...subject, templateId: template.id, fieldId, field, value });
      }
    }
  }
  // Runs even if no field was filled, so the work gets a new time of change with each save.
  state.works.put({ ...work, updatedAt: new Date(clock.now()).toISOString() });
}

function sampleFile({ state, clock }: Office, kind: keyof typeof SAMPLES): string {
  const { contentType, drawing } = SAMPLES[kind];
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">${drawing}</svg>`;
  // Encoded first, because the size is counted in bytes and not in characters.
  const content = new TextEncoder().encode(svg);
  const id = `web/${clock.newId()}`;
  state.files.put({ id, contentType, size: content.length, uploadToken: '', uploadUntil: 0, content });
  return id;
}

/** The works whose page the path names; the office's first page stands for all of them. */
export function saveOnWeb(office: Office, path: string): void {
  const { works } = office.state;
  // The id has to end the path: /office/work/w1 names w1, while /work/w1/edit names no work and
  // nothing is filled.
  const named = works.get(/\/work\/([^/]+)$/.exec(path)?.[1]);
  // The works are copied into an array first, since fillOnWeb puts works back into the collection
  // being walked.
  for (const work of path === '/' ? [...works] : [named]) if (work) fillOnWeb(office, work);
}
