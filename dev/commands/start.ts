/*
 * Starts a demo world with a till and its devices, then prints where to reach each of them and how
 * to sign in. The world has to be up first, because the addresses and accounts printed afterwards
 * are read from it. Its business joins the osteria's data with paid orders dated from the moment
 * of the start.
 */
import { BACK_OFFICE_PORT } from '../cloud/addresses';
import { osteria } from '../cloud/demo/osteria';
import { paidOrdersOf } from '../cloud/demo/paid-orders';
import { serveGuestsAtHome } from '../cloud/orders/online/guests-at-home';
import { keptDoorKey } from '../devices/door/door-key';
import { OFFICE_DESK_PAGE } from '../cloud/devices/office-desk';
import { TAGS_PAGE } from '../devices/nfc/tags-on-desk';
import { PHONES_PAGE } from '../devices/phone/phones-page';
import { showInTerminal } from '../devices/show-in-terminal';
import { buildPage } from '../web/build-page';
import { startWorld } from '../world';

console.log('Preparo la cassa…');
const port = Number(process.env.PORT ?? 8080);
const world = await startWorld({
  page: buildPage(),
  port,
  backOfficePort: BACK_OFFICE_PORT,
  doorKey: keptDoorKey('dist/door-key'),
  show: showInTerminal,
  business: { ...osteria(), ...paidOrdersOf('porto', Date.now()) },
}).catch((error: NodeJS.ErrnoException) => {
  // Only a port in use gets the short explanation; other errors are thrown again. With PORT unset,
  // the port suggested is 8080 + 10 = 8090.
  if (error.code !== 'EADDRINUSE') throw error;
  console.error(`La porta ${port} è occupata: scegline un'altra per la cassa, per esempio PORT=${port + 10} npm start`);
  process.exit(1);
});
serveGuestsAtHome(world.cloud, 'porto');
console.log(`La cassa è aperta: ${world.tillAddress}`);
console.log(`Una seconda cassa, in un'altra finestra: ${world.addressOf('cassa-2')}`);
console.log(`Il palmare di un cameriere: ${world.addressOf('palmare')}`);
console.log(`Gli ospiti pagano con la carta qui: ${world.devices.guestPage.url}`);
console.log(`I telefoni si fanno squillare qui: ${world.url}${PHONES_PAGE}`);
console.log(`I tag dei beni si avvicinano qui: ${world.url}${TAGS_PAGE}`);
// The end of the URL tells whether the back office got its wanted port or had to settle for
// another.
console.log(
  world.backOffice.url.endsWith(`:${BACK_OFFICE_PORT}`)
    ? `Le foto e le firme che si danno dal web le mette «Salva» qui: ${world.backOffice.url}`
    : `La porta ${BACK_OFFICE_PORT} è occupata, probabilmente da un altro «npm start»: foto e firme dal web arrivano a quello.`,
);
console.log(`L'ufficio risponde alle casse qui: ${world.url}${OFFICE_DESK_PAGE}`);

/**
 * The first account is the one shown with its password; the others are listed by email and role
 * alone.
 */
const [manager, ...others] = world.accounts;
console.log(`Accedi con ${manager!.email} e la password «${manager!.password}».`);
for (const { email, roleName } of others) console.log(`Con la stessa password: ${email} (${roleName.toLowerCase()}).`);
