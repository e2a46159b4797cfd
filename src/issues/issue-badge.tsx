import { PosPressable } from '../ui/kit/controls/pos-pressable';
import { PosText } from '../ui/kit/text/pos-text';
import { spacing } from '../ui/kit/theme';

interface IssueBadgeProps {
  count: number;
  onPress: () => void;
}

export function IssueBadge({ count, onPress }: IssueBadgeProps) {
  if (count <= 0) return null;
  const text = `⚠️ ${count === 1 ? '1 anomalia — tocca per vederla' : `${count} anomalie — tocca per vederle`}`;
  return (
    <PosPressable accessibilityRole="button" accessibilityLabel={text} onPress={onPress} hitSlop={spacing.sm}>
      <PosText variant="caption" tone="danger" weight="medium">
        {text}
      </PosText>
    </PosPressable>
  );
}
