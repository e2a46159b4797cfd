import type { ModifierGroupTarget } from '../access/edit-target';

interface ModifierGroupEditorProps {
  target: ModifierGroupTarget;
  dialog: boolean;
  locationId: string;
  online: boolean;
  onClose(): void;
  onDone(): void;
}

export const ModifierGroupEditor = (_: ModifierGroupEditorProps) => null;
