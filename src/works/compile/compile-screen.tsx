import { useEffect, useMemo, useState, type ComponentType } from 'react';
import { StyleSheet } from 'react-native';
import type { WorkCustomerItem } from '../../api/operations/works/work-customers';
import type { PermissionKey } from '../../domain/permission-keys';
import { workCapabilities, workKeysForKind } from '../../domain/works/capabilities';
import type { FieldWork } from '../../domain/works/field-work';
import { houseNow } from '../../store/server-clock';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { useTill } from '../../ui/navigation/till';
import { useFieldWork, useMyStaffMemberId } from '../data/on-device/use-field-works';
import { useWorkGestures } from '../data/on-device/use-work-gestures';
import { takeWorkInHand } from '../data/store/works-in-hand';
import { UnsavedGuard } from '../planning/form/page/unsaved-guard';
import { useLeaveWhenDone } from '../planning/form/page/use-leave-when-done';
import type { AssetScannerView } from './assets/asset-scanner-props';
import { AssetsStep } from './assets/assets-step';
import { allowedSteps, type CompileStepId } from './compile-steps';
import { HoursStep } from './hours/hours-step';
import { isAskedForHours } from './hours/own-hours';
import { NotesStep } from './notes/notes-step';
import { PhotosStep } from './photos/photos-step';
import { QuestionStep } from './questions/question-step';
import { ServicesStep } from './services/services-step';
import { SignatureStep } from './signature/signature-step';
import { NoWayOn } from './step-frame';
import type { CompileStepProps } from './step-props';
import { SummaryStep } from './summary/summary-step';

interface CompileScreenProps {
  workId: string;
  /** Shows this step alone. */
  step?: string;
  timeZone: string;
  permissions: readonly PermissionKey[];
  customers: readonly WorkCustomerItem[];
  onCustomersChanged: () => void;
  Scanner: AssetScannerView;
}

const STEPS: Record<CompileStepId, ComponentType<CompileStepProps & { Scanner: AssetScannerView }>> = {
  assets: AssetsStep,
  services: ServicesStep,
  checklists: QuestionStep,
  hours: HoursStep,
  notes: NotesStep,
  photos: PhotosStep,
  signature: SignatureStep,
  summary: SummaryStep,
};

/** Takes a technician through a work on site, with or without a network. */
export function CompileScreen({ workId, ...screen }: CompileScreenProps) {
  const work = useFieldWork(workId);
  const [seenId, setSeenId] = useState<string | null>(null);
  if (work && seenId !== workId) setSeenId(workId);
  const [isWriting, setWriting] = useState(false);
  // The cloud takes nothing more of a canceled one: each thing recorded on it would have to be given up by hand.
  const isCanceled = work?.status === 'canceled';
  if (work && (!isCanceled || isWriting)) {
    return (
      <NoWayOn value={isCanceled ? CANCELED : null}>
        <Steps key={JSON.stringify([workId, screen.step])} work={work} onWriting={setWriting} {...screen} />
      </NoWayOn>
    );
  }
  return (
    <Screen belowBar padded style={styles.missing}>
      <PosText tone="muted" style={styles.centered}>
        {isCanceled ? CANCELED : seenId === workId ? TAKEN_AWAY : NOT_YET_HERE}
      </PosText>
    </Screen>
  );
}

const CANCELED = 'Questo intervento è stato annullato.';
const TAKEN_AWAY = 'Questo intervento non è più tra i tuoi: l’ufficio l’ha chiuso o affidato a qualcun altro.';
const NOT_YET_HERE = 'Questo intervento non è ancora sul telefono: aprilo con la rete per compilarlo.';

type StepsProps = Omit<CompileScreenProps, 'workId'> & { work: FieldWork; onWriting: (isWriting: boolean) => void };

function Steps({ work, step, permissions, onWriting, ...given }: StepsProps) {
  const isTask = work.kind === 'TASK';
  const caps = useMemo(() => workCapabilities(workKeysForKind(permissions, isTask)), [permissions, isTask]);
  const { locationId } = useTill();
  const gestures = useWorkGestures(locationId, work.businessId);
  const staffMemberId = useMyStaffMemberId(locationId);
  /** Decided once: whoever has told their hours here can still go back to them. */
  const [isHoursFirst] = useState(
    () => step === 'summary' && caps.hours && isAskedForHours(work, staffMemberId, given.timeZone, houseNow()),
  );
  const steps: CompileStepId[] = isHoursFirst ? ['hours', 'summary'] : allowedSteps(work, caps);
  const alone = isHoursFirst ? undefined : step;
  // Named from the start: a step that the office adds before it must not take its place.
  const [chosen, setChosen] = useState<string | undefined>(alone ?? steps[0]);
  /** The step that holds something typed: what another one held before it is nobody's worry any more. */
  const [unsavedIn, setUnsavedIn] = useState<CompileStepId | null>(null);
  const [isDone, leave] = useLeaveWhenDone();

  const place = Math.max(
    steps.findIndex((id) => id === chosen),
    0,
  );
  const current = steps[place]!;
  const isUnsaved = unsavedIn === current && !isDone;
  const { id: workId } = work;
  useEffect(() => {
    onWriting(isUnsaved);
    return isUnsaved ? takeWorkInHand(workId) : undefined;
  }, [isUnsaved, workId, onWriting]);
  const before = alone ? undefined : steps[place - 1];
  const after = alone ? undefined : steps[place + 1];
  const Step = STEPS[current];
  return (
    <>
      <Step
        key={current}
        {...given}
        work={work}
        caps={caps}
        gestures={gestures}
        stepNumber={alone ? 1 : place + 1}
        stepCount={alone ? 1 : steps.length}
        onBack={before ? () => setChosen(before) : null}
        onNext={() => (after ? setChosen(after) : leave())}
        onExit={leave}
        onDirty={(isDirty) => setUnsavedIn(isDirty ? current : null)}
      />
      <UnsavedGuard
        unsaved={isUnsaved}
        text="Quello che hai scritto in questo passo e non hai confermato andrà perso."
      />
    </>
  );
}

const styles = StyleSheet.create({
  missing: { justifyContent: 'center' },
  centered: { textAlign: 'center' },
});
