export async function openWebPage(address: string): Promise<void> {
  window.open(address, '_blank', 'noopener');
}

// A page can't open the browser's settings.
export async function openAppSettings(): Promise<void> {}
export async function openNotificationSettings(_packageName: string): Promise<void> {}
