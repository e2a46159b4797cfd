import { PosText } from '../../../ui/kit/text/pos-text';
import type { ModifierGroupTarget } from '../access/edit-target';

interface ModifiersTabProps {
  locationId: string;
  online: boolean;
  selectedGroupId: string | null;
  onSelect(target: ModifierGroupTarget): void;
}

export const ModifiersTab = (_: ModifiersTabProps) => <PosText tone="muted">Carico i modificatori…</PosText>;
