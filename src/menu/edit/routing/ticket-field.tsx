import { useState } from 'react';
import type { SalesChannel } from '../../../api/schema-enums';
import { readDepartments } from '../../../store/catalogue/readers/departments';
import { readPrinters, readTerminalRoutes } from '../../../store/catalogue/readers/printers';
import type { LocalDb } from '../../../store/local-db';
import { readSelectedTerminalId } from '../../../store/settings/session-choice';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import { ComandaBox } from './comanda-box';
import { ComandaPanel } from './comanda-panel';
import { preparationDepartments, type DepartmentRoles } from './department-roles';
import { comandaSummary, terminalTicketRoutes, type RouteItems, type TicketRouting } from './ticket-preview';

interface TicketFacts {
  db: LocalDb;
  locationId: string;
  roles: DepartmentRoles;
}

function readTickets({ db, locationId }: TicketFacts) {
  const routing: TicketRouting = {
    routes: terminalTicketRoutes(readTerminalRoutes(db, locationId), readSelectedTerminalId(db)),
    printers: readPrinters(db, locationId),
  };
  return { departments: preparationDepartments(readDepartments(db, locationId)), routing };
}

interface TicketFieldProps extends TicketFacts {
  canChoose: boolean;
  onOpen(): void;
}

/** Where the kitchen hears of a product. */
export function TicketField({ canChoose, onOpen, ...facts }: TicketFieldProps) {
  const { departments, routing } = readTickets(facts);
  if (departments.length === 0) return null;
  if (!canChoose) {
    return (
      <PosText variant="caption" tone="muted">
        Questo accesso non sceglie dove esce la comanda: la cucina non riceve il piatto finché non lo fa chi può.
      </PosText>
    );
  }
  return <ComandaBox summary={comandaSummary(facts.roles, departments, routing)} onPress={onOpen} />;
}

interface TicketDialogProps extends TicketFacts {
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
      <ComandaPanel {...product} {...readTickets(product)} roles={chosen} onChange={choose} />
    </PosDialog>
  );
}
