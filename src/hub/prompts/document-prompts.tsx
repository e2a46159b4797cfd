import { LotteryRefusalPrompt } from './lottery-refusal-prompt';
import { NeedsCheckPrompt } from './needs-check-prompt';

/** What has to be asked about documents, wherever somebody is in the app. */
export const DocumentPrompts = () => (
  <>
    <LotteryRefusalPrompt />
    <NeedsCheckPrompt />
  </>
);
