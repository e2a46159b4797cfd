import { DiscardPrompt } from './discard-prompt';
import { LotteryRefusalPrompt } from './lottery-refusal-prompt';
import { NeedsCheckPrompt } from './needs-check-prompt';
import { NewCertificatePrompt } from './new-certificate-prompt';

/** What has to be asked about documents and their printers, wherever somebody is in the app. */
export const DocumentPrompts = () => (
  <>
    <LotteryRefusalPrompt />
    <NeedsCheckPrompt />
    <NewCertificatePrompt />
    <DiscardPrompt />
  </>
);
