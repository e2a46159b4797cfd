import { isCloudUp, watchCloudLine } from '../../api/cloud-line';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { MeDocument } from '../../api/operations/tills/identity';

/** The line is back within half a minute for everybody, whoever touches the device or not. */
const LOOK_FOR_CLOUD_MS = 15_000;

/** Puts one small question after the other while the cloud is out of reach. Answers how to end it. */
export function lookForCloud({ execute }: GraphqlExecutor): () => void {
  let timer: ReturnType<typeof setInterval> | undefined;
  const follow = (isUp: boolean | null) => {
    clearInterval(timer);
    if (!isUp) timer = setInterval(() => void execute(MeDocument).catch(() => {}), LOOK_FOR_CLOUD_MS);
  };
  follow(isCloudUp());
  const stop = watchCloudLine(follow);
  return () => {
    stop();
    clearInterval(timer);
  };
}
