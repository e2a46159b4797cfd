import { expect, it } from 'vitest';
import { mediaPlaceholder } from '../../data/media/placeholder';
import { openPhoneWithCloud } from '../../data/technician-fixture';
import { withEdit } from '../edits';
import { assetQuestions, assetReplies, unsavedProblem } from './asset-questions';
import { destinationView } from './destinations';

const phone = openPhoneWithCloud();
await phone.pull();

it('waits for the required answers that can be given here, and sends only what was changed', () => {
  const ask = () =>
    assetQuestions(phone.onPhone('int-consegna'), 'fri-003', 'int-consegna-consegna').flatMap(
      ({ checklist }) => checklist.fields,
    );
  const [works, signature] = ask();
  expect([works!.kind, signature!.kind]).toEqual(['YES_NO', 'SIGNATURE']);
  const given = withEdit({}, works!.fieldId, '', 'yes');
  expect(unsavedProblem(ask(), {})?.text).toContain('Rispondi');
  expect(unsavedProblem(ask(), given)).toBeNull();

  const answers = assetReplies(ask(), given);
  phone.gestures.answerAssetChecklist({
    workId: 'int-consegna',
    assetId: 'fri-003',
    workProductId: 'int-consegna-consegna',
    answers,
  });
  expect(ask()[0]!.answer?.value).toBe('yes');
  // A cleared answer stays as it is.
  expect(assetReplies(ask(), withEdit({}, works!.fieldId, 'yes', ''))).toEqual([]);
});

it('replaces the pictures of an asset by the one taken last', () => {
  const photo = {
    fieldId: 'f',
    kind: 'PHOTO',
    required: true,
    answer: { value: ['a', 'b'], outOfRange: false },
  } as never;
  expect(unsavedProblem([photo], {})).toBeNull();
  const retaken = withEdit({}, 'f', ['a', 'b'] as const, [mediaPlaceholder('c')]);
  expect(assetReplies([photo], retaken)).toEqual([{ fieldId: 'f', value: [{ $media: 'c' }] }]);
});

it('doesn’t let go of a page on which a number can’t be read', () => {
  const pressure = { fieldId: 'f', kind: 'NUMBER', label: 'Pressione', required: false, answer: null } as never;
  expect(unsavedProblem([pressure], withEdit({}, 'f', '', '2,5,0'))).toEqual({
    text: '«Pressione»: scrivi un numero.',
    part: 'f',
  });
  expect(unsavedProblem([pressure], withEdit({}, 'f', '2', ' '))).toBeNull();
});

it('says where an asset goes, as far as the device knows', () => {
  const sturla = { id: 'sede', label: null, street: 'Via del Tritone', houseNumber: '9', city: 'Genova' };
  const work = phone.onPhone('int-spine');
  const view = (kind: 'SITE' | 'CUSTOMER', customerId: string | null, addressId: string | null) => {
    const destination = { kind, customerId, addressId, stockLocationId: null };
    const { title, detail } = destinationView(destination, work, [
      { id: 'circolo', displayName: 'Circolo', addresses: [sturla] },
    ]);
    return [title, detail];
  };
  expect(view('SITE', null, null)).toEqual(['Magazzino', null]);
  expect(view('CUSTOMER', 'circolo', 'sede')).toEqual(['Circolo', 'Via del Tritone 9, Genova']);
  expect(view('CUSTOMER', 'circolo', null)).toEqual(['Circolo', null]);
  expect(view('CUSTOMER', 'altri', 'sede')).toEqual(['Dal cliente', null]);
  expect(view('CUSTOMER', 'altri', work.addressId)).toEqual([expect.stringContaining(work.address!.street), null]);
});
