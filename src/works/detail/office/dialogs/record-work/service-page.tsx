import { StyleSheet, View } from 'react-native';
import { wallLabel } from '../../../../../domain/works/times/day-time';
import { CheckRow } from '../../../../../ui/kit/controls/check-row';
import { PosTextInput } from '../../../../../ui/kit/controls/pos-text-input';
import { Row } from '../../../../../ui/kit/layout/row';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { ErrorBanner } from '../../../../planning/form/error-banner';
import { Field } from '../../../../planning/form/field';
import { TextAction } from '../../../../planning/form/text-action';
import { LongTextField } from '../../sections/plan/lavoro-section';
import { RadioRow } from '../../sections/plan/radio-row';
import type { ServiceChoice } from './record-choices';
import { hoursLabel } from './record-window';
import type { RecordWork } from './use-record-work';

/** Which service the hours are charged to, and what was done in them. */
export function ServicePage({ recording }: { recording: RecordWork }) {
  const { form, edit, caps, minutes, goBack } = recording;
  return (
    <>
      <PosText variant="caption" tone="muted" weight="bold">
        2 di 2 · COSA HAI FATTO
      </PosText>
      <Row gap="md" center>
        <View style={styles.texts}>
          <PosText weight="bold">{hoursLabel(minutes * 60)}</PosText>
          <PosText variant="caption" tone="muted">
            {wallLabel(form.window.start)} – {wallLabel(form.window.end)}
          </PosText>
        </View>
        <TextAction label="Modifica" onPress={goBack} />
      </Row>
      <PosTextInput
        accessibilityLabel="Cerca altro servizio"
        placeholder="Cerca altro servizio"
        autoCapitalize="none"
        autoCorrect={false}
        value={form.search}
        onChangeText={(search) => edit({ search })}
      />
      <Services recording={recording} />
      <Field label="Note (facoltative)">
        <PosTextInput multiline accessibilityLabel="Note" value={form.note} onChangeText={(note) => edit({ note })} />
      </Field>
      {caps.status && (
        <CheckRow
          label="Segna l'intervento come fatto"
          on={form.markDone}
          onPress={() => edit({ markDone: !form.markDone })}
        />
      )}
      {caps.status && form.markDone && <DoneFields recording={recording} />}
    </>
  );
}

function Services({ recording: { catalog, services, form, edit } }: { recording: RecordWork }) {
  if (catalog?.status === 'loading') return <PosText tone="muted">Carico i servizi…</PosText>;
  if (catalog?.status === 'error') return <ErrorBanner error={catalog.error} />;
  if (services.length === 0) return <PosText tone="muted">Nessun servizio a ore trovato.</PosText>;
  return (
    <View>
      {services.map((service) => (
        <RadioRow
          key={service.key}
          label={service.name}
          caption={onWorkText(service)}
          on={service.key === form.service?.key}
          onPress={() => edit({ service })}
        />
      ))}
    </View>
  );
}

function onWorkText({ existingSeconds }: ServiceChoice): string | null {
  if (existingSeconds === null) return null;
  return existingSeconds > 0 ? `già nell'intervento: ${hoursLabel(existingSeconds)}` : "già nell'intervento";
}

/** What is still worth saying when a work is closed. */
export const DoneFields = ({ recording: { performed, edit, caps, customerToComplete } }: { recording: RecordWork }) => (
  <>
    {caps.report && (
      <LongTextField
        label="Cos'è stato fatto"
        placeholder="Descrivi cosa hai fatto"
        value={performed}
        onChange={(typed) => edit({ performed: typed })}
      />
    )}
    {customerToComplete && (
      <PosText variant="caption" tone="warning">
        Mancano i dati fiscali del cliente: finché non vengono completati l&apos;intervento non si può fatturare. Puoi
        segnarlo come fatto lo stesso.
      </PosText>
    )}
  </>
);

const styles = StyleSheet.create({
  texts: { flex: 1 },
});
