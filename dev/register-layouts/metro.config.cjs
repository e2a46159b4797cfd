/**
 * Metro config that takes over the till's settings, roots the project in this folder, and resolves
 * the keypad import to keypad-stub.tsx while the real keypad file doesn't exist.
 */
const { existsSync } = require('node:fs');
const { join } = require('node:path');
const till = require('../../metro.config.cjs');
const resolve = till.resolver.resolveRequest;

module.exports = {
  ...till,
  projectRoot: __dirname,
  watchFolders: [join(__dirname, '../..')],
  server: { ...till.server, unstable_serverRoot: __dirname },
  resolver: {
    ...till.resolver,
    // The import text must match exactly; other spellings go to the till's resolver.
    resolveRequest: (context, name, platform) =>
      name === '../keypad/keypad' && !existsSync(join(__dirname, '../../src/register/keypad/keypad.tsx'))
        ? { type: 'sourceFile', filePath: join(__dirname, 'keypad-stub.tsx') }
        : resolve(context, name, platform),
  },
};
