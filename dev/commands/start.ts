import { keptDoorKey } from '../devices/door/door-key';
import { showInTerminal } from '../devices/show-in-terminal';
import { buildPage } from '../web/build-page';
import { startWorld } from '../world';

console.log('Preparo la cassa…');
const world = await startWorld({
  page: buildPage(),
  port: Number(process.env.PORT ?? 8080),
  doorKey: keptDoorKey('dist/door-key'),
  show: showInTerminal,
});
console.log(`La cassa è aperta: ${world.tillAddress}`);

const [manager, ...others] = world.accounts;
console.log(`Accedi con ${manager!.email} e la password «${manager!.password}».`);
for (const { email, roleName } of others) console.log(`Con la stessa password: ${email} (${roleName.toLowerCase()}).`);
