import { useState } from 'react';
import type { SalesChannel } from '../../../api/schema-enums';
import { readDepartments } from '../../../store/catalogue/readers/departments';
import { readPrinters, readTerminalRoutes } from '../../../store/catalogue/readers/printers';
import type { LocalDb } from '../../../store/local-db';
import { readSelectedTerminalId } from '../../../store/settings/session-choice';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { ComandaBox } from './comanda-box';
import { ComandaPanel } from './comanda-panel';
import { preparationDepartments, type DepartmentRoles } from './department-roles';
import { comandaSummary, terminalTicketRoutes, type RouteItems, type TicketRouting } from './ticket-preview';

interface TicketFieldProps {
  db: LocalDb;
  locationId: string;
  channel: SalesChannel;
  productId: string | null;
  productName: string;
  roles: DepartmentRoles;
  routeItems: RouteItems;
  isOpen: boolean;
  onOpen(): void;
  onClose(): void;
  onChange(roles: DepartmentRoles): void;
}

/** Where the kitchen hears of a product, and the window in which that is changed. */
export function TicketField({ isOpen, onOpen, ...field }: TicketFieldProps) {
  const { db, locationId, roles } = field;
  const departments = preparationDepartments(readDepartments(db, locationId));
  if (departments.length === 0) return null;
  const routing: TicketRouting = {
    routes: terminalTicketRoutes(readTerminalRoutes(db, locationId), readSelectedTerminalId(db)),
    printers: readPrinters(db, locationId),
  };
  return (
    <>
      <ComandaBox summary={comandaSummary(roles, departments, routing)} onPress={onOpen} />
      {isOpen && <TicketDialog {...field} departments={departments} routing={routing} />}
    </>
  );
}

interface TicketDialogProps extends Omit<TicketFieldProps, 'isOpen' | 'onOpen'> {
  departments: ReturnType<typeof preparationDepartments>;
  routing: TicketRouting;
}

/** Nothing is kept before «Fatto». */
function TicketDialog({ roles, onClose, onChange, ...panel }: TicketDialogProps) {
  const [chosen, choose] = useState(roles);
  return (
    <PosDialog
      visible
      size="wide"
      title={`Dove esce la comanda di ${panel.productName}`}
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
      <ComandaPanel {...panel} roles={chosen} onChange={choose} />
    </PosDialog>
  );
}
