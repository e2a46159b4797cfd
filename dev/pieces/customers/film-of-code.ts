import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer';

const WIDTH = 1280;
const HEIGHT = 720;
const WHITE = 235;
const GREY = 128;
const FRAMES = 5;

/** What a camera sees of somebody who holds a QR code still in front of it, as Y4M. */
export async function filmOfCode(text: string): Promise<Buffer> {
  const wasm = createRequire(import.meta.url).resolve('zxing-wasm/writer/zxing_writer.wasm');
  prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(readFileSync(wasm)).buffer } });
  const { symbol } = await writeBarcode(text, { format: 'QRCode' });
  const dot = Math.floor((HEIGHT * 0.8) / symbol.height);
  const left = Math.floor((WIDTH - dot * symbol.width) / 2);
  const top = Math.floor((HEIGHT - dot * symbol.height) / 2);

  const light = Buffer.alloc(WIDTH * HEIGHT, WHITE);
  for (let y = 0; y < dot * symbol.height; y++) {
    for (let x = 0; x < dot * symbol.width; x++) {
      const isDark = symbol.data[Math.floor(y / dot) * symbol.width + Math.floor(x / dot)] === 0;
      if (isDark) light[(top + y) * WIDTH + left + x] = 16;
    }
  }
  const frame = Buffer.concat([Buffer.from('FRAME\n'), light, Buffer.alloc((WIDTH * HEIGHT) / 2, GREY)]);
  const head = Buffer.from(`YUV4MPEG2 W${WIDTH} H${HEIGHT} F10:1 Ip A1:1 C420jpeg\n`);
  return Buffer.concat([head, ...Array.from({ length: FRAMES }, () => frame)]);
}
