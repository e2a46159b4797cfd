import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { authClient } from '../../accounts/session/auth';
import { env } from '../../accounts/session/env';
import { webView } from '../../platform/web-view';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useObserved } from '../../ui/kit/observed';
import { CONTENT_COLUMN_DP } from '../../ui/kit/sizes';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { setBarContext, usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import { PanelPage, type PanelState } from '../data/web-panel/panel-page';

const TEXTS: Record<Exclude<PanelState['name'], 'ready'>, string> = {
  loading: 'Apro il web…',
  failed: 'La pagina non si è aperta: controlla la connessione e riprova.',
  noSession: 'Serve la connessione e un accesso valido per aprire il web: riprova.',
  expired: 'Accesso scaduto: chiudi e riapri la pagina.',
  unavailable: 'Questa pagina non si può aprire nell’app.',
};

const CAN_RETRY: ReadonlySet<PanelState['name']> = new Set(['failed', 'noSession']);

/** A page of the back office, for what is edited there rather than on the device. */
export const WebPanelScreen = ({ path }: { path: string }) => <Panel key={path} path={path} />;

function Panel({ path }: { path: string }) {
  const navigation = usePosNavigation();
  useEffect(() => setBarContext(navigation, new URL(env.adminUrl).host), [navigation]);

  const close = () => {
    // What lies over the page by now isn't its own to close.
    if (navigation.isFocused() && navigation.canGoBack()) navigation.goBack();
  };
  const [page] = useState(
    () =>
      new PanelPage({
        base: env.adminUrl,
        path,
        scriptOrigin: webView?.scriptOrigin ?? null,
        getIdToken: authClient.getIdToken,
        close,
      }),
  );
  useEffect(() => {
    void page.load();
    return page.stop;
  }, [page]);

  const state = useObserved(page.shown);
  if (state.name === 'ready' && webView) {
    const { url, scripts, generation } = state;
    return (
      <Screen belowBar>
        <webView.View
          key={generation}
          {...{ url, scripts }}
          shouldLoad={page.shouldLoad}
          onMessage={page.hear}
          onFailed={page.failed}
        />
      </Screen>
    );
  }
  const name = state.name === 'ready' ? 'unavailable' : state.name;
  return (
    <Screen belowBar>
      <View style={styles.column}>
        <PosText tone={name === 'loading' ? 'muted' : 'default'}>{TEXTS[name]}</PosText>
        <View style={styles.buttons}>
          <PosButton label="Chiudi" variant="outlined" color="neutral" onPress={close} />
          {CAN_RETRY.has(name) && <PosButton label="Riprova" onPress={page.load} />}
        </View>
      </View>
    </Screen>
  );
}

const styles = StyleSheet.create({
  column: { gap: spacing.lg, padding: spacing.lg, width: '100%', maxWidth: CONTENT_COLUMN_DP, alignSelf: 'center' },
  buttons: { flexDirection: 'row', justifyContent: 'space-between', gap: spacing.md },
});
