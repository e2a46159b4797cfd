import { dirname, relative, resolve, sep } from 'node:path';

// Imports point one way; what a folder needs from above comes in as an argument, and src/app puts the pieces together.
const LAYERS = ['domain', 'platform', 'store', 'api', 'sync', 'screens', 'app'];
const layerOf = (folder) => (LAYERS.includes(folder) ? LAYERS.indexOf(folder) : LAYERS.indexOf('screens'));

// Operation texts, enums and the executor's type are plain leaves of the API that the store may read.
const LEAVES = /^api\/(operations\/|schema-enums$|graphql-executor$)/;
const DEVICE_PACKAGE =
  /^(expo-(application|crypto|device|file-system|haptics|keep-awake|linking|notifications|secure-store|sqlite|updates|navigation-bar)|@react-native-community\/|react-native-(tcp-socket|nfc-manager|zeroconf|keyboard-controller)|mqtt|@sqlite\.org\/)/;

function problemOf(file, specifier) {
  const [root, folder] = file.split('/');
  if (root !== 'src') return null;
  if (!specifier.startsWith('.')) {
    if (folder === 'domain') return 'Domain rules import no package.';
    if (folder !== 'platform' && DEVICE_PACKAGE.test(specifier))
      return 'Device facilities are reached through src/platform.';
    return null;
  }
  const target = relative('src', resolve(dirname(file), specifier))
    .split(sep)
    .join('/');
  const to = target.split('/')[0];
  if (to === folder || to === 'assets') return null;
  if (folder === 'domain') return 'Domain rules import nothing outside src/domain.';
  if (folder === 'platform') return 'A device facility knows nothing of the till.';
  if (LEAVES.test(target)) return null;
  return layerOf(to) > layerOf(folder) ? `src/${folder} stands below src/${to}: take it in as an argument.` : null;
}

const importDirection = {
  create(context) {
    const file = relative(process.cwd(), context.filename).split(sep).join('/');
    if (/\.test\.tsx?$/.test(file)) return {};
    const check = (node) => {
      const problem = node.source && problemOf(file, node.source.value);
      if (problem) context.report({ node: node.source, message: problem });
    };
    return {
      ImportDeclaration: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
      ImportExpression: check,
    };
  },
};

export default { meta: { name: 'till' }, rules: { 'import-direction': importDirection } };
