import { initialTillTerminalId } from '../../../accounts/bar/device-mode';
import { log } from '../../../platform/log';
import {
  readSelectedCardTerminalPosId,
  writeHandheldChosen,
  type DeviceMode,
} from '../../../store/settings/session-choice';
import { saveCardTerminalChoice, tillCardTerminalPosId } from '../choice/card-terminal';
import type { ChoiceSection } from '../choice/session-choice';
import type { SessionChooser } from './session-chooser';

const CHOSEN_AS = { till: 'tillId', mother: 'motherId', menu: 'menuId' } as const satisfies Partial<
  Record<ChoiceSection, string>
>;

export function choose(chooser: SessionChooser, section: keyof typeof CHOSEN_AS, id: string): void {
  chooser.set({ [CHOSEN_AS[section]]: id, open: { ...chooser.state.open, [section]: false } });
}

export function toggleSection(chooser: SessionChooser, section: ChoiceSection): void {
  const { open } = chooser.state;
  chooser.set({ open: { ...open, [section]: !open[section] } });
}

export function chooseCardTerminal(chooser: SessionChooser, posId: string): void {
  const { db, state } = chooser;
  saveCardTerminalChoice(db, posId, tillCardTerminalPosId(state.offer.tills, state.tillId));
  chooser.set({ savedPosId: readSelectedCardTerminalPosId(db) });
  log.info('sessione: terminale carta scelto', posId);
}

/** The wish holds from now on, also if no session is saved; what the device is changes only with a session. */
export function setDeviceMode(chooser: SessionChooser, mode: DeviceMode): void {
  const { db, state } = chooser;
  const { offer, savedTerminalId, savedMode, open } = state;
  writeHandheldChosen(db, mode === 'handheld');
  if (mode === 'handheld') {
    chooser.set({ handheldChosen: true });
    log.info('sessione: usato come palmare');
    return;
  }
  chooser.set({
    handheldChosen: false,
    tillId: initialTillTerminalId(offer.tills, savedTerminalId, savedMode),
    open: { ...open, till: offer.tills.length > 1 },
  });
  log.info('sessione: usato come cassa');
}
