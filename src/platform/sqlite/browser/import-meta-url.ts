// SQLite's module asks where it was loaded from, and the bundle has no `import.meta`: it reads this in its place.
Object.assign(globalThis, { __ExpoImportMetaRegistry: { url: self.location.href } });
