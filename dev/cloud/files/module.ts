import { CLOUD_PATHS } from '../addresses';
import type { CloudModule } from '../cloud-module';
import { refusal } from '../refusal';

interface UploadWanted {
  businessId: string;
  contentType: string;
  size: number;
  type: string;
}

const MAX_BYTES = 20_000_000;
const FORM_LIFE_MS = 5 * 60_000;

export const filesModule: CloudModule = {
  Mutation: {
    getUploadUrl: {
      needs: null,
      resolve: ({ businessId, contentType, size, type }: UploadWanted, context) => {
        if (size <= 0 || size > MAX_BYTES) throw refusal('BAD_REQUEST', 'file_too_large');
        const { state, clock, origin } = context;
        const key = `${businessId}/${type.toLowerCase()}/${clock.newId()}`;
        const uploadToken = clock.newId();
        const uploadUntil = clock.now() + FORM_LIFE_MS;
        state.files.put({ id: key, contentType, size, uploadToken, uploadUntil, content: null });
        return {
          key,
          url: origin + CLOUD_PATHS.uploads,
          fields: [
            { name: 'key', value: key },
            { name: 'token', value: uploadToken },
          ],
        };
      },
    },
  },
};
