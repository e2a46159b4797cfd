import { createContext, use, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { KeyboardRoom } from '../../platform/keyboard';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
import type { FormProblem } from '../../ui/kit/forms/form-problem';
import { FormScroll } from '../../ui/kit/forms/form-scroll';
import { useKeyboardVisible } from '../../ui/kit/keyboard-visible';
import { useIsLow } from '../../ui/kit/screen-class';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { PageFooter } from '../../ui/pages/page-footer';

interface StepFrameProps {
  stepNumber: number;
  stepCount: number;
  title: string;
  subtitle?: string;
  onBack: (() => void) | null;
  onNext: () => void;
  nextLabel?: string;
  nextDisabledReason?: string | null;
  /** Why there is no way on: a sentence, or one about a part of the page. */
  problem?: FormProblem | string | null;
  onSkip?: (() => void) | null;
  /** What one agrees to with the way on, where others may change it meanwhile. */
  agreedTo?: string;
  /** Off for a body that scrolls by itself. */
  scroll?: boolean;
  children?: ReactNode;
}

/** Why none of the pages below leads on any more, whatever they hold; null while they do. */
export const NoWayOn = createContext<string | null>(null);

/** One page of a sequence, with its way on and its way back within reach of the thumb. */
export function StepFrame({
  stepNumber,
  stepCount,
  title,
  subtitle,
  onBack,
  onNext,
  nextLabel = 'Avanti',
  agreedTo,
  scroll = true,
  children,
  ...frame
}: StepFrameProps) {
  const noWayOn = use(NoWayOn);
  const { nextDisabledReason, problem, onSkip }: Partial<StepFrameProps> = noWayOn
    ? { nextDisabledReason: noWayOn, problem: noWayOn }
    : frame;
  const [footerHeight, setFooterHeight] = useState(0);
  // On a phone on its side the keyboard leaves no room for more than what is typed.
  const isLow = useIsLow();
  const isCramped = useKeyboardVisible() && isLow;
  const shield = useDoubleTapShield(JSON.stringify([stepNumber, title, subtitle, agreedTo]), null);
  return (
    <Screen belowBar style={shield}>
      <KeyboardRoom clearance={0}>
        <View style={[styles.column, styles.head, isCramped && styles.away]}>
          <PosText variant="caption" tone="muted">
            Passo {stepNumber} di {stepCount}
          </PosText>
          <PosText variant="title" accessibilityRole="header">
            {title}
          </PosText>
          {subtitle && <PosText tone="muted">{subtitle}</PosText>}
        </View>
        {scroll ? (
          <FormScroll
            problem={typeof problem === 'string' ? null : problem}
            follow
            clearance={footerHeight + spacing.lg}
            keyboardShouldPersistTaps="handled"
            style={styles.fill}
            contentContainerStyle={[styles.column, styles.body]}
          >
            {children}
          </FormScroll>
        ) : (
          <View style={[styles.column, styles.body, styles.fill]}>{children}</View>
        )}
        <View
          style={isCramped && styles.away}
          onLayout={({ nativeEvent }) => setFooterHeight(nativeEvent.layout.height)}
        >
          <PageFooter
            problem={typeof problem === 'string' ? problem : problem?.text}
            actions={[
              onBack && { label: 'Indietro', onPress: onBack },
              onSkip && { label: 'Salta', onPress: onSkip },
              { isMain: true, label: nextLabel, disabledReason: nextDisabledReason, onPress: onNext },
            ]}
            columnDp={COLUMN_DP}
          />
        </View>
      </KeyboardRoom>
    </Screen>
  );
}

const COLUMN_DP = 640;

const styles = StyleSheet.create({
  fill: { flex: 1 },
  column: { width: '100%', maxWidth: COLUMN_DP, alignSelf: 'center' },
  head: { gap: 2, paddingHorizontal: spacing.md, paddingTop: spacing.md },
  body: { gap: spacing.sm + 4, padding: spacing.md },
  away: { display: 'none' },
});
