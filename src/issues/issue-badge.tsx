import { PosPressable } from '../ui/kit/controls/pos-pressable';
import { PosText } from '../ui/kit/text/pos-text';
import { spacing } from '../ui/kit/theme';
import { issueBadgeText } from './issue-list-texts';

interface IssueBadgeProps {
  count: number;
  onPress: () => void;
}

export function IssueBadge({ count, onPress }: IssueBadgeProps) {
  const text = issueBadgeText(count);
  if (text === null) return null;
  return (
    <PosPressable accessibilityRole="button" accessibilityLabel={text} onPress={onPress} hitSlop={spacing.sm}>
      <PosText variant="caption" tone="danger" weight="medium">
        {text}
      </PosText>
    </PosPressable>
  );
}
