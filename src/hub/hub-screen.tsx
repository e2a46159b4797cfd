import { useEffect, useReducer, useState, type ReactNode } from 'react';
import { FISCAL_CLOSE_PERMISSION } from '../accounts/access/side-menu-voices';
import type { HubDeps } from '../links/hub/hub-deps';
import { hubService } from '../links/hub/hub';
import { ledgerCounts } from '../print/ledger/ledger-reads';
import { hubControlReason } from '../print/texts/off-reasons';
import { readTerminals } from '../store/catalogue/readers/tills';
import { hasPermission } from '../store/permissions/active-permissions';
import { useObserved } from '../ui/kit/observed';
import { useIsPhone } from '../ui/kit/screen-class';
import { PosText } from '../ui/kit/text/pos-text';
import { goToPlace } from '../ui/navigation/go-to-place';
import { usePosNavigation } from '../ui/navigation/use-pos-navigation';
import { DetailCard } from '../ui/pages/detail/detail-card';
import { DetailScreen } from '../ui/pages/detail/detail-screen';
import { SegmentedTabs } from '../ui/pages/segmented-tabs';
import { useStored } from '../ui/use-stored';
import { TabDocuments } from './documents/tab-documents';
import { HubNotStarted } from './hub-not-started';
import { TabMaintenance } from './maintenance/tab-maintenance';
import { TabNow } from './now/tab-now';
import { PrinterCards } from './printers/printer-cards';
import { RtInfoSheet } from './printers/rt-info-sheet';
import { deniedTexts, roleLine } from './role-line';
import { useHubActions } from './use-hub-actions';

/** Nobody tells how a printer is. */
const REDRAW_EVERY_MS = 5000;

const TABS = [
  { id: 'now', label: 'Adesso' },
  { id: 'documents', label: 'Documenti' },
  { id: 'maintenance', label: 'Manutenzione' },
] as const;
type TabId = (typeof TABS)[number]['id'];

/** Which printers work, which documents wait, and which need somebody. */
export function HubScreen() {
  const state = useObserved(hubService.state);
  useRegularRedraw();
  const navigation = usePosNavigation();
  const actions = useHubActions();
  const [tab, setTab] = useState<TabId>('now');
  const isPhone = useIsPhone();
  const hub = hubService.getHubDeps();

  function backToFloor(): void {
    const isOpen = navigation.getState().routes.some(({ name }) => name === 'Service');
    if (isOpen) navigation.popTo('Service', { screen: 'Floor' });
    else goToPlace('Floor');
  }

  const printers = hub && tab !== 'maintenance' && (
    <DetailCard title="Stampanti">
      <PrinterCards hub={hub} busy={actions.busy} onProbe={actions.probe} flat />
    </DetailCard>
  );
  const commanding = { busy: actions.busy, isHub: state.role === 'hub', onRun: actions.command };
  const contentOf: Record<TabId, (hub: HubDeps) => ReactNode> = {
    now: (hub) => <TabNow hub={hub} {...commanding} />,
    documents: (hub) => <TabDocuments hub={hub} />,
    maintenance: (hub) => (
      <TabMaintenance
        hub={hub}
        {...commanding}
        canCloseFiscalDay={hasPermission(hub.db, hub.locationId, FISCAL_CLOSE_PERMISSION)}
        realtimeEnabled={state.realtimeEnabled}
        onProbe={actions.probe}
        onReadInfo={actions.readInfo}
      />
    ),
  };
  return (
    <>
      <DetailScreen
        top={hub && <SegmentedTabs tabs={TABS} value={tab} onChange={(id) => setTab(id as TabId)} fill={isPhone} />}
        side={printers}
        // What needs somebody comes first where there is only one column.
        sideLast
        hint={<Hint outcome={actions.outcome} />}
        actions={[{ label: 'Torna alla sala', onPress: backToFloor }]}
      >
        {hub ? contentOf[tab](hub) : <HubNotStarted />}
      </DetailScreen>
      <RtInfoSheet
        printerName={actions.sheet?.printerName ?? null}
        rows={actions.sheet?.rows ?? []}
        onClose={actions.closeSheet}
      />
    </>
  );
}

function useRegularRedraw(): void {
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  useStored(ledgerCounts);
  useEffect(() => {
    hubService.reconcileReceiptsNow();
    const timer = setInterval(redraw, REDRAW_EVERY_MS);
    return () => clearInterval(timer);
  }, []);
}

function Hint({ outcome }: { outcome: string | null }) {
  const state = useObserved(hubService.state);
  const hub = hubService.getHubDeps();
  const till = hub && {
    canControl: hubControlReason(hub.db, hub.locationId) === null,
    terminals: readTerminals(hub.db, hub.locationId),
  };
  return (
    <>
      {outcome !== null && <PosText tone="muted">{outcome}</PosText>}
      <PosText variant="caption" tone="muted">
        {roleLine(state, till)}
      </PosText>
      {deniedTexts(state).map((text) => (
        <PosText key={text} variant="caption" tone="danger">
          {text}
        </PosText>
      ))}
    </>
  );
}
