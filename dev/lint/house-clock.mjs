import { relative, sep } from 'node:path';

// A device's own clock may be hours off, stand in another zone, and be set right in the middle of service. What time it is
// for the house says src/store/server-clock.ts, and what its clocks and calendar show src/domain/time/house-zone.ts.
const WHERE_CLOCKS_ARE_MADE = ['src/platform/', 'src/store/server-clock.ts', 'src/store/till-time.ts'];

const FIELDS = /^get(Hours|Minutes|Date|Day|Month|FullYear)$/;

const isDate = (node) => node.type === 'Identifier' && node.name === 'Date';

const houseClock = {
  create(context) {
    const file = relative(process.cwd(), context.filename).split(sep).join('/');
    const isExempt = WHERE_CLOCKS_ARE_MADE.some((place) => file.startsWith(place));
    if (!file.startsWith('src/') || isExempt || /(\.test|fixtures?)\.tsx?$/.test(file)) return {};
    const report = (node, message) => context.report({ node, message });
    return {
      NewExpression(node) {
        if (isDate(node.callee) && node.arguments.length === 0) report(node, 'The time of the house is houseNow().');
      },
      MemberExpression({ object, property }) {
        if (isDate(object) && property.name === 'now') report(property, 'The time of the house is houseNow().');
        if (FIELDS.test(property.name)) report(property, 'The clocks of the house show houseWall(instant).');
      },
    };
  },
};

export default { meta: { name: 'clock' }, rules: { house: houseClock } };
