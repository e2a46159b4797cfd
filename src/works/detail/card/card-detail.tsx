import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import type { WorkCapabilities } from '../../../domain/works/capabilities';
import { isOpenWork, type FieldWork } from '../../../domain/works/field-work';
import { endLabel, whenLabel } from '../../../domain/works/labels/time-labels';
import { workTitle } from '../../../domain/works/labels/work-labels';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { CONTENT_COLUMN_DP } from '../../../ui/kit/sizes';
import { Screen } from '../../../ui/kit/surfaces/screen';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { hasRoute, useShell } from '../../../ui/navigation/shell';
import { useTill } from '../../../ui/navigation/till';
import { setBarContext, usePosNavigation } from '../../../ui/navigation/use-pos-navigation';
import { detailCards, missingText, type WorkCard } from '../../compile/cards/detail-cards';
import { requestFieldWorksPull } from '../../data/pull/field-works-loop';
import { useMyStaffMemberId } from '../../data/on-device/use-field-works';
import { useWorkQueue } from '../../data/on-device/use-work-queue';
import { WorkQueuePanel } from '../../data/queue/work-queue-panel';
import { isWholeWorkRefused } from '../../data/stuck/work-queue-issues';
import { subscribeWebPanelSaved } from '../../data/web-panel/saved-pages';
import { StatusLabel } from '../../status/status-label';
import { ExtensionPending } from '../actions/extension-pending';
import { canRequestExtension, hasPendingExtension } from '../actions/extensions';
import { PageFooter } from '../../../ui/pages/page-footer';
import { footerPlan } from '../actions/footer-plan';
import { useCompletedCustomer } from '../use-completed-customer';
import { useHold } from '../use-hold';
import { useNow } from '../use-now';
import { useOpening } from '../use-opening';
import { CardDialogs, type CardDialog } from './card-dialogs';
import { contractWebPath, savedNotice, workWebPath } from './office-paths';
import { WorkCardView } from './work-card-view';

interface CardDetailProps {
  timeZone: string;
  caps: WorkCapabilities;
  /** Empty until they are read. */
  customers: readonly WorkCustomerItem[];
  onCustomersChanged: () => void;
  work: FieldWork;
  /** Told whether a dialog is open, whose text another page in this one's place would lose. */
  onHold: (isHeld: boolean) => void;
}

/** An intervention on its technician's phone, with or without a network. */
export function CardDetail({ timeZone, caps, customers, onCustomersChanged, work, onHold }: CardDetailProps) {
  const navigation = usePosNavigation();
  const hasWebPanel = hasRoute(useShell(), 'WebPanel');
  const now = useNow(work);
  const staffMemberId = useMyStaffMemberId(useTill().locationId);
  const dialogs = useOpening<CardDialog>();
  useHold(onHold, dialogs.opening !== null);
  const [isQueueShown, setQueueShown] = useState(false);
  // Whoever is at the work sees at once that nothing more of it is taken, and what helps.
  const refused = useWorkQueue().issues.find(
    (issue) => issue.workId === work.id && issue.colleague === null && isWholeWorkRefused(issue),
  )?.text;
  const [notice, setNotice] = useState<string | null>(null);

  const title = work.number === null ? null : `Intervento #${work.number}`;
  useEffect(() => {
    if (title) setBarContext(navigation, title, 'Interventi');
  }, [navigation, title]);
  useEffect(
    () =>
      subscribeWebPanelSaved((path) => {
        setNotice(savedNotice(path));
        requestFieldWorksPull();
      }),
    [],
  );

  const customer = customers.find(({ id }) => id === work.customerId) ?? null;
  useCompletedCustomer(customer?.lite ?? false, onCustomersChanged);
  const { cards, missing, primary } = detailCards(work, caps, { customerLite: customer?.lite });
  const { secondary } = footerPlan({ status: work.status, hasDate: work.plannedStartAt !== null }, caps);
  const mayAskMoreTime = caps.status && canRequestExtension(work, now);
  const hasMore = secondary.length > 0 || mayAskMoreTime;

  const openStep = (step?: string) => navigation.navigate('WorkCompile', { workId: work.id, ...(step && { step }) });
  const openWeb = (path: string) => navigation.navigate('WebPanel', { path });
  function actionOf({ action }: WorkCard): (() => void) | undefined {
    if (action === null) return undefined;
    if (action === 'customer') return customer ? () => dialogs.open({ kind: 'customer' }) : undefined;
    if (action !== 'web') return () => openStep(action);
    const { contractId } = work;
    return hasWebPanel && contractId !== null ? () => openWeb(contractWebPath(work, contractId)) : undefined;
  }

  return (
    <Screen belowBar>
      <ScrollView style={styles.fill} contentContainerStyle={styles.column}>
        <Head work={work} now={now} timeZone={timeZone} />
        {hasPendingExtension(work) && <ExtensionPending workId={work.id} />}
        {refused && <PosText tone="danger">{refused}</PosText>}
        {work.closeBlocked && isOpenWork(work) && (
          <PosText tone="danger">Le 72 ore sono scadute: chiudi questo intervento o chiedi una proroga.</PosText>
        )}
        {cards.map((card) => (
          <WorkCardView
            key={card.id}
            card={card}
            work={work}
            customer={customer}
            staffMemberId={staffMemberId}
            timeZone={timeZone}
            onAction={actionOf(card)}
            onWeb={hasWebPanel && caps.workWrite ? () => openWeb(workWebPath(work, work.id)) : undefined}
            onNotice={setNotice}
          />
        ))}
        <PosButton label="In coda" variant="soft" color="neutral" onPress={() => setQueueShown(true)} />
      </ScrollView>
      <PageFooter
        hint={
          (notice || missing.length > 0) && (
            <>
              {/* In sight wherever the page stands: it may say why a button has opened nothing. */}
              {notice && <PosText accessibilityRole="alert">{notice}</PosText>}
              {missing.length > 0 && <PosText tone="muted">{missingText(missing)}</PosText>}
            </>
          )
        }
        actions={[
          primary && {
            isMain: true,
            label: primary === 'compile' ? 'Compila' : 'Fatto',
            onPress: () => openStep(primary === 'compile' ? undefined : 'summary'),
          },
          hasMore && { label: 'Altro', icon: 'ellipsis-vertical', onPress: () => dialogs.open({ kind: 'more' }) },
        ]}
        columnDp={CONTENT_COLUMN_DP}
      />
      <WorkQueuePanel visible={isQueueShown} onDismiss={() => setQueueShown(false)} />
      <CardDialogs
        dialogs={dialogs}
        work={work}
        caps={caps}
        customer={customer}
        actions={secondary}
        mayAskMoreTime={mayAskMoreTime}
        onCompleted={() => {
          setNotice('Dati del cliente salvati');
          onCustomersChanged();
        }}
      />
    </Screen>
  );
}

function Head({ work, now, timeZone }: { work: FieldWork; now: Date; timeZone: string }) {
  const start = whenLabel(work.plannedStartAt, now, timeZone);
  const end = work.plannedStartAt && endLabel(work.plannedStartAt, work.plannedEndAt, timeZone);
  return (
    <View style={styles.head}>
      <View style={styles.fill}>
        <PosText variant="title" accessibilityRole="header">
          {workTitle(work)}
        </PosText>
        <PosText tone="muted">{end ? `${start} – ${end}` : start}</PosText>
      </View>
      <StatusLabel status={work.status} />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  column: { gap: spacing.md, padding: spacing.md, width: '100%', maxWidth: CONTENT_COLUMN_DP, alignSelf: 'center' },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.sm },
});
