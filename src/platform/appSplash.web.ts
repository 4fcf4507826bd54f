const show = (shown: boolean) => {
  const opening = document.getElementById('opening');
  if (opening) opening.hidden = !shown;
};

/** The opening screen that public/index.html draws, long before the app's script has come. */
export const AppSplash = { hold: () => show(true), hide: () => show(false) };
