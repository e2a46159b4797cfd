import { expect, it, vi } from 'vitest';
import { createNfcField, createTag } from '../../../../dev/devices/nfc/nfc-field';
import { createTagWriter } from './tag-writer';

function openWriter() {
  const phone = createNfcField();
  const nfc = {
    watch: phone.watch,
    write: vi.fn(({ serial }: { serial: string }, url: string, lock: boolean) => phone.write(serial, url, lock)),
  };
  const writer = createTagWriter(nfc);
  writer.open();
  const waiting = new AbortController();
  return { phone, nfc, waiting, write: (url: string, lock = false) => writer.write(url, lock, waiting.signal), writer };
}

it('leaves the tag alone that it wrote last, for as long as it stays under the phone', async () => {
  const { phone, write } = openWriter();
  const [first, second] = [createTag(), createTag()];
  phone.hold(first);
  await write('https://till.test/r/spi001');
  const next = write('https://till.test/r/spi002');
  // The phone finds it again.
  phone.hold(first);
  phone.hold(second);
  await next;
  expect([first.url, second.url]).toEqual(['https://till.test/r/spi001', 'https://till.test/r/spi002']);
});

it('tells whether a tag took the lock, and tries one that failed again', async () => {
  const { phone, write } = openWriter();
  phone.hold(createTag({ canBeLocked: false }));
  expect(await write('a', true)).toBe(false);
  const stubborn = createTag({ isWritable: false });
  phone.hold(stubborn);
  await expect(write('b', true)).rejects.toThrow('scrivere');
  stubborn.isWritable = true;
  expect(await write('b', true)).toBe(true);
});

it('doesn’t write a tag again whose writing was under way when somebody changed their mind', async () => {
  const { phone, nfc, waiting, write, writer } = openWriter();
  const tag = createTag();
  phone.hold(tag);
  nfc.write.mockImplementationOnce(({ serial }, url, lock) => {
    waiting.abort();
    return phone.write(serial, url, lock);
  });
  await expect(write('a', true)).rejects.toThrow('Nobody');
  expect(await writer.write('a', false, new AbortController().signal)).toBe(true);
  expect(nfc.write).toHaveBeenCalledOnce();
});
