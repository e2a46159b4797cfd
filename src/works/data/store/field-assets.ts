import type { LocalDb } from '../../../store/local-db';

/** An asset of the location, as a phone without a network has to know it. */
export interface FieldAsset {
  id: string;
  code: string;
  /** What its label's link ends with. */
  linkCode: string | null;
  productId: string | null;
  name: string | null;
}

interface AssetToSave extends Omit<FieldAsset, 'code' | 'name'> {
  code: string | null;
  /** Without one, a name that is known stays. */
  name?: string | null;
}

/** A code belongs to the asset that was given it last. */
export function saveFieldAssets(db: LocalDb, locationId: string, assets: readonly AssetToSave[]): void {
  const byCode = new Map(assets.filter(({ code }) => code).map((asset) => [asset.code, asset]));
  db.transaction(() => {
    for (const { id, code, linkCode, productId, name } of changedAssets(db, locationId, [...byCode.values()])) {
      db.run('DELETE FROM field_work_asset WHERE location_id = ? AND code = ? AND id <> ?', [locationId, code, id]);
      db.run(
        `INSERT INTO field_work_asset (id, location_id, code, link_code, product_id, payload)
          VALUES (?, ?, ?, ?, ?, json_object('name', ?))
          ON CONFLICT (id) DO UPDATE SET location_id = excluded.location_id, code = excluded.code,
            link_code = excluded.link_code, product_id = excluded.product_id,
            payload = json_object('name', COALESCE(excluded.payload ->> 'name', payload ->> 'name'))`,
        [id, locationId, code, linkCode ?? null, productId ?? null, name ?? null],
      );
    }
  });
}

/** A location has thousands of assets, and every pull brings them all as they were. */
function changedAssets(db: LocalDb, locationId: string, assets: readonly AssetToSave[]): AssetToSave[] {
  const changed = db.all<{ place: number }>(
    `SELECT given.key AS place FROM json_each(?) AS given
      LEFT JOIN field_work_asset AS known ON known.id = given.value ->> 'id'
      WHERE known.id IS NULL OR known.location_id <> ? OR known.code <> given.value ->> 'code'
        OR known.link_code IS NOT given.value ->> 'linkCode' OR known.product_id IS NOT given.value ->> 'productId'
        OR known.payload ->> 'name' IS NOT COALESCE(given.value ->> 'name', known.payload ->> 'name')`,
    [JSON.stringify(assets), locationId],
  );
  return changed.map(({ place }) => assets[place]!);
}

/** The asset whose code it is, or else the one whose label's link ends with it. */
export function findAssetByCode(db: LocalDb, locationId: string, code: string): FieldAsset | null {
  const [asset] = db.all<FieldAsset>(
    `SELECT id, code, link_code AS linkCode, product_id AS productId, payload ->> 'name' AS name
      FROM field_work_asset WHERE location_id = ?1 AND (code = ?2 OR link_code = ?2) ORDER BY code = ?2 DESC LIMIT 1`,
    [locationId, code],
  );
  return asset ?? null;
}

export function readAssetName(db: LocalDb, id: string): Pick<FieldAsset, 'code' | 'name'> | null {
  const [asset] = db.all<Pick<FieldAsset, 'code' | 'name'>>(
    "SELECT code, payload ->> 'name' AS name FROM field_work_asset WHERE id = ?",
    [id],
  );
  return asset ?? null;
}
