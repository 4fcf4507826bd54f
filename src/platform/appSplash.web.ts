const show = (shown: boolean) => {
  const opening = document.getElementById('opening');
  if (opening) opening.hidden = !shown;
};

/** The splash screen in public/index.html, which is visible before the app's script has loaded. */
export const AppSplash = { hold: () => show(true), hide: () => show(false) };
