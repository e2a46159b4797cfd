import type { OpenHouse } from '../roaming';
import { keepServing } from './mother';
import { createRadio, type Radio } from './radio';

interface HouseLan {
  radio: Radio;
  stop(): void;
}

const lans = new WeakMap<OpenHouse['tills'], HouseLan>();

/** The same for all who come with a handheld this evening. */
export function lanOf(house: OpenHouse): HouseLan {
  const { timeline, tills, dice } = house;
  const known = lans.get(tills);
  if (known) return known;
  const radio = createRadio(timeline, dice.another());
  const stopServing = keepServing(house, radio);
  const lan: HouseLan = {
    radio,
    stop() {
      stopServing();
      lans.delete(tills);
    },
  };
  lans.set(tills, lan);
  return lan;
}
