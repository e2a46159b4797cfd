import { useEffect, useState, type ComponentType } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Tile } from '../../../src/ui/kit/controls/tile';
import { Screen } from '../../../src/ui/kit/surfaces/screen';
import { TouchRoot } from '../../../src/ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../../src/ui/kit/text/icon-font';
import { PosText } from '../../../src/ui/kit/text/pos-text';
import { TextScale } from '../../../src/ui/kit/text/text-scale';
import { spacing, textScale } from '../../../src/ui/kit/theme';
import { onUserActivity } from '../../../src/ui/kit/user-activity';
import { Alerts } from './sections/alerts';
import { Buttons } from './sections/buttons';
import { Details } from './sections/details';
import { Dialogs } from './sections/dialogs';
import { Fields } from './sections/fields';
import { Lists } from './sections/lists';
import { Texts } from './sections/texts';
import { Tiles } from './sections/tiles';
import { Touches } from './sections/touches';

const SECTIONS: Record<string, ComponentType> = {
  Texts,
  Buttons,
  Tiles,
  Fields,
  Dialogs,
  Touches,
  Lists,
  Details,
  Alerts,
};
/** Sections of whole pages, which scroll by themselves. */
const PAGES: ComponentType[] = [Lists, Details, Alerts];

/** `?section=Tiles&scale=XL` opens it where a screenshot wants it. */
const asked = new URLSearchParams(window.location.search);

export function Gallery() {
  const [ready, setReady] = useState(false);
  const [section, setSection] = useState(asked.get('section') ?? 'Texts');
  const [scale, setScale] = useState((asked.get('scale') ?? 'M') as keyof typeof textScale);
  useEffect(() => void loadIconFont().then(() => setReady(true)), []);
  if (!ready) return null;

  const Section = SECTIONS[section]!;
  return (
    <SafeAreaProvider>
      <TouchRoot>
        <Screen>
          <View style={styles.bar}>
            <Choice options={Object.keys(SECTIONS)} value={section} onChange={setSection} />
            <Choice options={Object.keys(textScale) as (keyof typeof textScale)[]} value={scale} onChange={setScale} />
            <TouchCount />
          </View>
          <TextScale scale={textScale[scale]}>
            {PAGES.includes(Section) ? (
              <Section />
            ) : (
              <ScrollView contentContainerStyle={styles.page}>
                <Section />
              </ScrollView>
            )}
          </TextScale>
        </Screen>
      </TouchRoot>
    </SafeAreaProvider>
  );
}

/** Every touch counts for the automatic lock, also one in a dialog. */
function TouchCount() {
  const [touches, setTouches] = useState(0);
  useEffect(() => onUserActivity(() => setTouches((before) => before + 1)), []);
  return (
    <PosText variant="caption" tone="muted" testID="touches">
      {touches}
    </PosText>
  );
}

type ChoiceProps<T extends string> = { options: T[]; value: T; onChange: (value: T) => void };

function Choice<T extends string>({ options, value, onChange }: ChoiceProps<T>) {
  return options.map((option) => (
    <Tile key={option} shape="pill" selected={option === value} onPress={() => onChange(option)}>
      <PosText variant="caption">{option}</PosText>
    </Tile>
  ));
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.xs, padding: spacing.sm },
  page: { padding: spacing.md, gap: spacing.lg },
});
