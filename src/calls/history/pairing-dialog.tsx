import type { ReactNode } from 'react';
import { handsFree } from '../../platform/hands-free/index';
import type { HandsFree, NearbyDevice } from '../../platform/hands-free/hands-free';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Stack } from '../../ui/kit/layout/stack';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { useCallConnection } from '../link/call-provider';
import { RowWithButton } from '../row-with-button';
import { useNearbyDevices } from './use-nearby-devices';

interface PairingDialogProps {
  visible: boolean;
  onDismiss: () => void;
}

/** Chooses the phone whose calls the till shows. */
export function PairingDialog({ visible, onDismiss }: PairingDialogProps) {
  return (
    <PosDialog
      visible={visible}
      title="Abbina telefono"
      onDismiss={onDismiss}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onDismiss} />}
    >
      {handsFree ? (
        <Phones phones={handsFree} onDismiss={onDismiss} />
      ) : (
        <PosText>Questo dispositivo non ha il modulo per la chiamata.</PosText>
      )}
    </PosDialog>
  );
}

/** Lives as long as the window is open. */
function Phones({ phones, onDismiss }: Pick<PairingDialogProps, 'onDismiss'> & { phones: HandsFree }) {
  const { choose } = useCallConnection();
  const { paired, found, searching, error, search, pair } = useNearbyDevices(phones);
  const take = ({ address, name }: NearbyDevice) => {
    choose({ address, name });
    onDismiss();
  };
  return (
    <Stack>
      {error && <PosText tone="danger">{error}</PosText>}
      <Heading>ABBINATI</Heading>
      {paired?.length === 0 && <PosText>Nessun dispositivo già abbinato.</PosText>}
      {paired?.map((device) => (
        <RowWithButton key={device.address} title={device.name} action="Scegli" onPress={() => take(device)} />
      ))}
      <Heading>RICERCA</Heading>
      {found?.length === 0 && !searching && !error && (
        <PosText>Nessun telefono nei dintorni: accendi il Bluetooth sul telefono e cerca di nuovo.</PosText>
      )}
      {found?.map((device) => (
        <RowWithButton
          key={device.address}
          title={device.name}
          action="Abbina"
          onPress={async () => {
            if (await pair(device)) take(device);
          }}
        />
      ))}
      <PosButton
        label={searching ? 'Ricerca in corso…' : 'Cerca dispositivi'}
        disabledReason={searching ? 'ricerca già in corso' : null}
        onPress={() => void search()}
      />
      <PosButton label="Apri impostazioni Bluetooth" variant="outlined" color="neutral" onPress={phones.openSettings} />
    </Stack>
  );
}

const Heading = ({ children }: { children: ReactNode }) => (
  <PosText variant="caption" tone="muted">
    {children}
  </PosText>
);
