import { it } from './till-page';

it('goes from an empty device to a till at work, and opens as that till by itself from then on', async ({
  openTill,
}) => {
  const till = await openTill();
  await till.start();
  await till.text('Cassa sala').waitFor();
  await till.restart();
  await till.text('Cassa sala').waitFor();
  await till.loseNetwork();
  await till.restart();
  await till.text('Cassa sala').waitFor();
});
