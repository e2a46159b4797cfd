/*
 * Tries the tag writer on a simulated phone, where a test holds tags to the field and looks at
 * what they carry afterwards. `openWriter` puts a spy around the write, so that a test can count
 * the writings or step in during one.
 */
import { setImmediate } from 'node:timers/promises';
import { expect, it, vi } from 'vitest';
import { createNfcField, createTag } from '../../../../dev/devices/nfc/nfc-field';
import { createTagWriter } from './tag-writer';

function openWriter(inUse: string[] = []) {
  const phone = createNfcField();
  const nfc = {
    watch: phone.watch,
    write: vi.fn(({ serial }: { serial: string }, url: string, lock: boolean) => phone.write(serial, url, lock)),
  };
  const writer = createTagWriter(nfc);
  writer.open(inUse);
  const waiting = new AbortController();
  return { phone, nfc, waiting, write: (url: string, lock = false) => writer.write(url, lock, waiting.signal), writer };
}

it('leaves the tags of other assets alone, whoever wrote them and when', async () => {
  const { phone, write } = openWriter(['old']);
  const [old, first, second, third] = [createTag({ url: 'old' }), createTag(), createTag({ url: 'shop' }), createTag()];
  // For address 3, `second` and `first` already carry 2 and 1, and `old` was in use from the
  // start, so only `third` is free. `second` could be taken for 2 because no asset uses the 'shop'
  // it carried.
  for (const [url, tags] of Object.entries({ 1: [first], 2: [first, old, second], 3: [second, first, old, third] })) {
    const written = write(url);
    for (const tag of tags) {
      phone.hold(tag);
      // Without a turn of the event loop between the tags, the writer could get to look only when
      // the last one is held, and would never have to refuse the others.
      await setImmediate();
    }
    await written;
  }
  expect([old, first, second, third].map(({ url }) => url)).toEqual(['old', '1', '2', '3']);
});

it('knows a locked tag again whose asset the cloud never heard of', async () => {
  const { phone, write } = openWriter();
  const [first, second] = [createTag(), createTag()];
  for (const [url, tag] of Object.entries({ a: first, b: second })) {
    phone.hold(tag);
    await write(url, true);
  }
  // The writer remembers what it wrote on this tag and answers from that. Of the tag after it
  // nothing is remembered, so there the answer comes from `nfc.write`.
  phone.hold(first);
  expect(await write('a', true)).toBe(true);
  phone.hold(createTag({ url: 'before the last start', isWritable: false }));
  expect(await write('before the last start', true)).toBe(true);
});

it('tells whether a tag took the lock, and tries one that failed again', async () => {
  const { phone, write } = openWriter();
  phone.hold(createTag({ canBeLocked: false }));
  expect(await write('a', true)).toBe(false);
  const stubborn = createTag({ isWritable: false });
  phone.hold(stubborn);
  await expect(write('b', true)).rejects.toThrow('scrivere');
  stubborn.isWritable = true;
  // The failed attempt left no record of the tag, and its error is swallowed before the next one
  // starts, so the same tag is tried again.
  expect(await write('b', true)).toBe(true);
});

it('doesn’t write a tag again whose writing was under way when somebody changed their mind', async () => {
  const { phone, nfc, waiting, write, writer } = openWriter();
  const tag = createTag();
  phone.hold(tag);
  // Aborts when the tag is already chosen, too late to stop the writing: the caller gets the
  // error, yet the tag is written and remembered.
  nfc.write.mockImplementationOnce(({ serial }, url, lock) => {
    waiting.abort();
    return phone.write(serial, url, lock);
  });
  await expect(write('a', true)).rejects.toThrow('Nobody');
  // A tag remembered as locked also satisfies a request without a lock, so the answer is true and
  // nothing is written.
  expect(await writer.write('a', false, new AbortController().signal)).toBe(true);
  expect(nfc.write).toHaveBeenCalledOnce();
});
