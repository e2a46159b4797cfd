import type { ServerRtDocument } from '../../../../src/api/operations/payments/receipts';
import type { CloudContext } from '../../context';
import type { CloudState } from '../../state';
import type { ReceiptRecord } from '../records';
import { refuseReport, reportedReceipt, type OfReceipt } from './reports';

interface DigitalCopy {
  url?: string | null;
  contentType?: string | null;
  contentBase64?: string | null;
}

const CONTENT_TYPES = ['application/pdf', 'image/jpeg', 'image/png'];
const MAX_BYTES = 1_048_576;

/** The first rule that a copy breaks: it is a link or a file, not both. */
function brokenRule({ url, contentType, contentBase64 }: DigitalCopy): string | null {
  if (Boolean(url) === Boolean(contentBase64)) return 'digital_copy_source_invalid';
  if (url) return /^https?:\/\//.test(url) && URL.canParse(url) ? null : 'digital_copy_url_invalid';
  if (!CONTENT_TYPES.includes(contentType ?? '')) return 'digital_copy_content_type_invalid';
  const content = Buffer.from(contentBase64!, 'base64');
  if (content.toString('base64') !== contentBase64) return 'digital_copy_encoding_invalid';
  return content.length > MAX_BYTES ? 'digital_copy_too_large' : null;
}

export function attachDigitalCopy(input: OfReceipt & DigitalCopy, context: CloudContext): ReceiptRecord {
  const receipt = reportedReceipt(context, input);
  const broken = brokenRule(input);
  if (broken) throw refuseReport(broken);
  return context.state.receipts.put({ ...receipt, digitalCopyUrl: input.url ?? null });
}

type ReadLink = (url: string) => ServerRtDocument | null;
const links = new WeakMap<CloudState, ReadLink>();

/** Lets a cloud read the pages of the e-receipt service. Without it, it knows only the links that tills have given it. */
export const openLinks = ({ state }: Pick<CloudContext, 'state'>, read: ReadLink): void => void links.set(state, read);

/** A fiscal document as its public link shows it. */
export function documentAt({ locationId, url }: { locationId: string; url: string }, { state }: CloudContext) {
  const shown = links.get(state)?.(url);
  if (shown) return shown;
  const receipt = state.receipts.where('digitalCopyUrl', url).find((known) => known.locationId === locationId);
  const payment = state.payments.get(receipt?.paymentId);
  if (!receipt?.numbers || !payment) return null;
  const { zRepNumber, fiscalNumber } = receipt.numbers;
  return {
    zNumber: Number(zRepNumber),
    number: Number(fiscalNumber),
    kind: receipt.kind,
    voidOf: null,
    items: payment.lines.map(({ description, quantity, grossCents }) => ({
      description,
      quantity,
      amountCents: grossCents,
    })),
    totalCents: payment.amountCents,
    method: payment.method,
    issuedAt: receipt.issuedAt,
  };
}
