const { join } = require('node:path');
const till = require('../../metro.config.cjs');

module.exports = {
  ...till,
  projectRoot: __dirname,
  watchFolders: [join(__dirname, '../..')],
  server: { ...till.server, unstable_serverRoot: __dirname },
};
