import { dirname, relative, resolve, sep } from 'node:path';

// Every room of the till, from the ground up. A file imports only from its own room and from those before it; what it
// needs from above comes in as an argument, and src/app puts the pieces together.
const ROOMS = [
  'domain',
  'platform',
  'api',
  'store',
  'sync',
  'ui',
  'accounts',
  'card',
  'menu',
  'orders',
  'printers',
  'print',
  'documents',
  'customers',
  'calls',
  'links',
  'issues',
  'checkout',
  'register',
  'hub',
  'works',
  'display',
  'shell',
  'app',
  // No part of the till uses it: nothing can, from where it stands.
  'office',
];

// What a device can do is reached through src/platform, whose other files stand in for it in a browser and in tests.
const DEVICE_PACKAGE = new RegExp(
  `^(${[
    'expo-(application|camera|crypto|device|file-system|haptics|linking|location|navigation-bar|network)',
    'expo-(notifications|secure-store|sqlite|updates)',
    'react-native-(bluetooth-classic|device-info|keyboard-controller|maps|nfc-manager|signature-canvas)',
    'react-native-webview',
    '@react-native-community/.*',
    '@mitsuharu/.*',
    '@sqlite.org/.*',
    'mqtt',
    'signature_pad',
  ].join('|')})(/|$)`,
);
const UI_PACKAGE = /^lucide-[^/]+(\/|$)/;

function packageProblem(room, name) {
  if (room === 'domain') return 'Domain rules import no package.';
  if (DEVICE_PACKAGE.test(name) && room !== 'platform') return 'Device facilities are reached through src/platform.';
  if (UI_PACKAGE.test(name) && room !== 'ui') return 'Lists and icons are drawn by the kit in src/ui.';
  return null;
}

function roomProblem(room, to) {
  if (to === room) return null;
  if (to === '..') return 'The till imports nothing from outside src.';
  if (!ROOMS.includes(to)) return `src/${to} has no place among the rooms of the till.`;
  return ROOMS.indexOf(to) > ROOMS.indexOf(room)
    ? `src/${room} stands below src/${to}: take it in as an argument.`
    : null;
}

const importDirection = {
  create(context) {
    const [root, room, ...inside] = relative(process.cwd(), context.filename).split(sep);
    // Tests, and the tills that they are given, set up whatever they like.
    if (root !== 'src' || /(\.test|fixtures?)\.tsx?$/.test(context.filename)) return {};
    const problemOf = (specifier) =>
      specifier.startsWith('.')
        ? roomProblem(room, relative('src', resolve(dirname(context.filename), specifier)).split(sep)[0])
        : packageProblem(room, specifier);
    const check = ({ source }) => {
      const problem = source && problemOf(source.value);
      if (problem) context.report({ node: source, message: problem });
    };
    return {
      Program(node) {
        const isKnown = inside.length > 0 && ROOMS.includes(room);
        if (!isKnown) context.report({ node, message: `src/${room} has no place among the rooms of the till.` });
      },
      ImportDeclaration: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
      ImportExpression: check,
    };
  },
};

export default { meta: { name: 'till' }, rules: { 'import-direction': importDirection } };
