import type { Cloud } from '../cloud';
import type { EmailRecord } from './records';

/** Shows what lands in the customers' inboxes, as a printer shows its sheets. */
export function showReports({ state, listen }: Cloud, show: (title: string, lines: string[]) => void): void {
  for (const { id } of state.locations) {
    const reports = listen('workReportSent', id);
    void (async () => {
      for await (const report of reports) {
        const { to, subject, body } = (report as { workReportSent: EmailRecord }).workReportSent;
        show(`E-mail a ${to}`, [subject, '', ...body.split('\n')]);
      }
    })();
  }
}
