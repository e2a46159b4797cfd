const { join } = require('node:path');
const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);
const till = join(__dirname, '../..');
config.watchFolders = [till];
config.resolver.nodeModulesPaths = [join(till, 'node_modules')];

module.exports = config;
