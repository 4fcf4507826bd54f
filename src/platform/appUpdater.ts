import { NativeEventEmitter, NativeModules } from 'react-native';

export interface AppUpdaterModule {
  getInfo(): Promise<{ selfUpdate: boolean; versionCode: number; metered: boolean }>;
  /** Resolves to the downloaded file's path once the file's digest and size have been checked. */
  download(address: string, sha256: string, size: number): Promise<string>;
  cancel(): void;
  cleanup(): void;
  canInstall(): Promise<boolean>;
  install(path: string): Promise<void>;
  openInstallSettings(): Promise<void>;
}

/** Null unless the Android project contains this native module. Without the module, updates come from the app store. */
export const AppUpdater: AppUpdaterModule | null = NativeModules.AppUpdater ?? null;

export function onUpdateProgress(listener: (progress: { received?: unknown; total?: unknown }) => void): () => void {
  if (!AppUpdater) return () => undefined;
  const subscription = new NativeEventEmitter(NativeModules.AppUpdater).addListener('AppUpdaterProgress', listener);
  return () => subscription.remove();
}
