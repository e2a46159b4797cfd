import { Tile } from '../../../../ui/kit/controls/tile';
import { Row } from '../../../../ui/kit/layout/row';
import { PosText } from '../../../../ui/kit/text/pos-text';

interface ChoiceTilesProps<Value> {
  choices: readonly { value: Value; label: string }[];
  chosen: Value | null;
  disabledReason?: string;
  onChoose(value: Value): void;
}

export function ChoiceTiles<Value>({ choices, chosen, disabledReason, onChoose }: ChoiceTilesProps<Value>) {
  return (
    <Row wrap>
      {choices.map(({ value, label }) => {
        const selected = value === chosen;
        return (
          <Tile
            key={label}
            tone={selected ? 'primary' : 'neutral'}
            selected={selected}
            disabledReason={disabledReason}
            onPress={() => onChoose(value)}
          >
            <PosText weight={selected ? 'medium' : 'regular'}>{label}</PosText>
          </Tile>
        );
      })}
    </Row>
  );
}
