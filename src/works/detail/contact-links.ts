import { openLink } from '../../platform/open-link';

/** Takes the sentence that says why nothing opened. */
type Report = (failure: string) => void;

/** Opens the first address that an application takes. */
async function openFirst(urls: readonly string[], failure: string, report: Report): Promise<void> {
  for (const url of urls) {
    try {
      return await openLink(url);
    } catch {
      // The next one may have an application.
    }
  }
  report(failure);
}

export function openMaps(address: string, report: Report): void {
  const query = encodeURIComponent(address);
  const urls = [`geo:0,0?q=${query}`, `https://www.google.com/maps/search/?api=1&query=${query}`];
  void openFirst(urls, "Non trovo un'app di mappe per aprire l'indirizzo.", report);
}

export function openPhone(number: string, report: Report): void {
  const url = `tel:${number.replace(/\s/g, '')}`;
  void openFirst([url], "Non trovo un'app per telefonare da questo dispositivo.", report);
}

export function openMail(address: string, report: Report): void {
  // What follows a question mark would be read as more recipients and texts.
  const recipient = encodeURIComponent(address.trim()).replaceAll('%40', '@');
  void openFirst([`mailto:${recipient}`], "Non trovo un'app di posta su questo dispositivo.", report);
}
