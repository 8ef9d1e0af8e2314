/** What a browser keeps for the next start, for tests under Node: `vi.stubGlobal('localStorage', storageInMemory())`. */
export function storageInMemory(): Record<string, string> {
  const storage: Record<string, string> = Object.create({
    getItem: (key: string) => storage[key] ?? null,
    setItem: (key: string, value: string) => void (storage[key] = value),
    removeItem: (key: string) => void delete storage[key],
  });
  return storage;
}
