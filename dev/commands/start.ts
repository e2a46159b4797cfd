import { buildPage } from '../web/build-page';
import { startWorld } from '../world';

console.log('Preparo la cassa…');
const world = await startWorld({ page: buildPage(), port: Number(process.env.PORT ?? 8080) });
console.log(`La cassa è aperta: ${world.url}`);

const [manager, ...others] = world.accounts;
console.log(`Accedi con ${manager!.email} e la password «${manager!.password}».`);
for (const { email, roleName } of others) console.log(`Con la stessa password: ${email} (${roleName.toLowerCase()}).`);
