import { cardTerminalUnusableReason } from '../../../card/card-terminal-usable';
import type { CatalogCardTerminal } from '../../../store/catalogue/records';
import { PosIconButton } from '../../../ui/kit/controls/pos-icon-button';
import { PosText } from '../../../ui/kit/text/pos-text';
import type { CardTerminalRow } from '../choice/card-terminal';
import { ChoiceSection, ChoiceTile } from './choice-section';

const TITLE = 'Terminale POS';

interface CardTerminalSectionProps {
  row: CardTerminalRow;
  cardTerminals: readonly CatalogCardTerminal[];
  open: boolean;
  onToggle: () => void;
  onChoose: (posId: string) => void;
  /** Charges of which nobody knows whether the guest has paid: only the diagnostics can settle them. */
  hasUnclearCharges: boolean;
  /** Absent on a device without diagnostics. */
  onDiagnostics?: () => void;
}

export function CardTerminalSection(props: CardTerminalSectionProps) {
  const { row, cardTerminals, open, onToggle, hasUnclearCharges, ...on } = props;
  const diagnostics = on.onDiagnostics && (
    <PosIconButton icon="settings" label="Diagnostica del terminale POS" onPress={on.onDiagnostics} />
  );
  if (row.kind === 'admin') {
    return (
      <ChoiceSection title={TITLE} summary={row.label} action={(row.terminal || hasUnclearCharges) && diagnostics} />
    );
  }
  const { terminal, savedIsGone } = row.choice;
  return (
    <ChoiceSection
      title={TITLE}
      summary={terminal?.name ?? 'Non configurato'}
      open={open}
      onToggle={onToggle}
      action={(open || hasUnclearCharges) && diagnostics}
    >
      {savedIsGone && <PosText tone="danger">L’apparecchio scelto a mano non è più nel catalogo della sede.</PosText>}
      {cardTerminals.length === 0 && <PosText tone="muted">Nessun terminale POS nel catalogo di questa sede.</PosText>}
      {cardTerminals.map((option) => (
        <ChoiceTile
          key={option.id}
          label={option.name}
          caption={option.ip && `${option.ip}:${option.port}`}
          selected={option.id === terminal?.id}
          disabledReason={cardTerminalUnusableReason(option)}
          onPress={() => on.onChoose(option.id)}
        />
      ))}
    </ChoiceSection>
  );
}
