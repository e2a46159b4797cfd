import { simulateFiscalMonth } from './fiscal-month';
const [make, seed, days] = process.argv.slice(2);
const start = process.hrtime.bigint();
const { problems, documents, journal } = await simulateFiscalMonth(make as never, Number(seed), Number(days));
if (problems.length > 0 || process.argv[5]) console.log(journal().slice(-Number(process.argv[5] ?? 8000)).join('\n'));
console.log(make, documents, 'documents', Number((process.hrtime.bigint() - start) / 1000000n), 'ms');
console.log(problems.join('\n'));
