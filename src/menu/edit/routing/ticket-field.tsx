import { useState } from 'react';
import type { SalesChannel } from '../../../api/schema-enums';
import { readDepartments } from '../../../store/catalogue/readers/departments';
import { readPrinters, readTerminalRoutes } from '../../../store/catalogue/readers/printers';
import type { LocalDb } from '../../../store/local-db';
import { readSelectedTerminalId } from '../../../store/settings/session-choice';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import { useTill } from '../../../ui/navigation/till';
import { useStored } from '../../../ui/use-stored';
import { ComandaBox } from './comanda-box';
import { ComandaPanel } from './comanda-panel';
import { preparationDepartments, type DepartmentRoles } from './department-roles';
import { comandaSummary, terminalTicketRoutes, type RouteItems, type TicketRouting } from './ticket-preview';

function readTickets(db: LocalDb, locationId: string) {
  const routing: TicketRouting = {
    routes: terminalTicketRoutes(readTerminalRoutes(db, locationId), readSelectedTerminalId(db)),
    printers: readPrinters(db, locationId),
  };
  return { departments: preparationDepartments(readDepartments(db, locationId)), routing };
}

function useTickets() {
  const { locationId } = useTill();
  return useStored((db) => readTickets(db, locationId), [locationId]);
}

interface TicketFieldProps {
  roles: DepartmentRoles;
  canChoose: boolean;
  onOpen(): void;
}

/** Where the kitchen hears of a product. */
export function TicketField({ canChoose, roles, onOpen }: TicketFieldProps) {
  const { departments, routing } = useTickets();
  if (departments.length === 0) return null;
  if (!canChoose) {
    return (
      <PosText variant="caption" tone="muted">
        Questo accesso non sceglie dove esce la comanda: la cucina non riceve il piatto finché non lo fa chi può.
      </PosText>
    );
  }
  return <ComandaBox summary={comandaSummary(roles, departments, routing)} onPress={onOpen} />;
}

interface TicketDialogProps {
  roles: DepartmentRoles;
  channel: SalesChannel;
  productId: string | null;
  productName: string;
  routeItems: RouteItems;
  onClose(): void;
  onChange(roles: DepartmentRoles): void;
}

/** The window in which that is changed. It exists only while it is open, and keeps nothing before «Fatto». */
export function TicketDialog({ onClose, onChange, ...product }: TicketDialogProps) {
  const [chosen, choose] = useState(product.roles);
  const tickets = useTickets();
  return (
    <PosDialog
      visible
      size="wide"
      title={`Dove esce la comanda di ${product.productName}`}
      onDismiss={onClose}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onClose} />}
      actions={
        <PosButton
          label="Fatto"
          onPress={() => {
            onChange(chosen);
            onClose();
          }}
        />
      }
    >
      <ComandaPanel {...product} {...tickets} roles={chosen} onChange={choose} />
    </PosDialog>
  );
}
