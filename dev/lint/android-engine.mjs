import { relative, sep } from 'node:path';

// What browsers and Node know of the language, and the engine on Android may not. src/platform/engine.ts adds to it what
// can't be done without.
const LACKING = {
  Array: ['fromAsync'],
  Map: ['groupBy'],
  Object: ['groupBy'],
  Promise: ['try', 'withResolvers'],
  RegExp: ['escape'],
};
const LACKING_OF_SETS = new Set([
  'difference',
  'intersection',
  'isDisjointFrom',
  'isSubsetOf',
  'isSupersetOf',
  'symmetricDifference',
  'union',
]);

const engine = {
  create(context) {
    const [root] = relative(process.cwd(), context.filename).split(sep);
    if (root !== 'src' || /\.(test|node|web)\.tsx?$/.test(context.filename)) return {};
    return {
      MemberExpression(node) {
        const { object, property, computed } = node;
        if (computed || !(LACKING[object.name]?.includes(property.name) || LACKING_OF_SETS.has(property.name))) return;
        context.report({ node: property, message: `Android's engine may have no ${property.name}.` });
      },
    };
  },
};

export default { meta: { name: 'android' }, rules: { engine } };
