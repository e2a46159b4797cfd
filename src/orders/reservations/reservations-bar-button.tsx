import { PosIconButton } from '../../ui/kit/controls/pos-icon-button';

/** Where the page has no room for a button of its own. */
export const ReservationsBarButton = ({ onPress }: { onPress: () => void }) => (
  <PosIconButton icon="calendar" label="Prenotazioni" tone="default" onPress={onPress} />
);
