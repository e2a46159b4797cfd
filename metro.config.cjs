const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The browser's SQLite arrives as a wasm file; the two helpers it could start of its own are not used.
config.resolver.assetExts.push('wasm');
const NOT_USED = /sqlite3-worker1\.mjs$|sqlite3-opfs-async-proxy\.js$/;
const resolve = config.resolver.resolveRequest;
config.resolver.resolveRequest = (context, name, platform) =>
  NOT_USED.test(name) ? { type: 'empty' } : (resolve ?? context.resolveRequest)(context, name, platform);

module.exports = config;
