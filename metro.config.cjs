const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The browser's SQLite arrives as a wasm file; the two helpers it could start of its own are not used.
config.resolver.assetExts.push('wasm');
const NOT_USED = /sqlite3-worker1\.mjs$|sqlite3-opfs-async-proxy\.js$/;
const resolve = config.resolver.resolveRequest;
config.resolver.resolveRequest = (context, name, platform) =>
  NOT_USED.test(name) ? { type: 'empty' } : (resolve ?? context.resolveRequest)(context, name, platform);

// A module runs when something of it is first used, and a start uses a third of them.
const { getTransformOptions } = config.transformer;
config.transformer.getTransformOptions = async (...bundle) => {
  const options = await getTransformOptions(...bundle);
  return { ...options, transform: { ...options.transform, inlineRequires: true } };
};

module.exports = config;
