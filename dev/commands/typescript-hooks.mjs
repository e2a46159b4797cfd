// Lets Node run the till's sources as they stand: imports without extension, and the `.node.ts` file of a device facility.
import { existsSync } from 'node:fs';
import { registerHooks } from 'node:module';
import { fileURLToPath } from 'node:url';

const ENDINGS = ['.node.ts', '.ts', '/index.node.ts', '/index.ts'];

registerHooks({
  resolve(specifier, context, next) {
    if (
      /^\.\.?(\/|$)/.test(specifier) &&
      context.parentURL?.startsWith('file:') &&
      !context.parentURL.includes('/node_modules/')
    ) {
      const base = new URL(specifier, context.parentURL);
      const ending = ENDINGS.find((e) => existsSync(fileURLToPath(base.href + e)));
      if (ending && !/\.(ts|mjs|js|cjs|json)$/.test(specifier)) return next(base.href + ending, context);
    }
    return next(specifier, context);
  },
});
