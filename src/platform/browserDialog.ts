/**
 * Dialogs and notices that only browsers show, such as replacements for Android's account chooser and payment dialog.
 * They aren't part of the app, so they are plain DOM elements instead of the app's components.
 */
const STYLE = `
  .pavra-dialog { border: 0; border-radius: 16px; padding: 20px; width: min(320px, calc(100vw - 32px));
    box-sizing: border-box; font: 15px/1.4 system-ui, sans-serif; color: #202124; background: #fff; }
  .pavra-dialog::backdrop { background: rgba(0, 0, 0, 0.55); }
  .pavra-dialog h2 { font-size: 18px; margin: 0 0 4px; }
  .pavra-dialog p { margin: 0 0 14px; color: #5f6368; overflow-wrap: anywhere; white-space: pre-line; }
  .pavra-dialog form { display: flex; flex-direction: column; gap: 8px; margin: 0; }
  .pavra-dialog button, .pavra-dialog input { font: inherit; min-height: 44px; border-radius: 10px; padding: 8px 12px;
    border: 1px solid #dadce0; background: #fff; color: inherit; text-align: left;
    white-space: pre-line; box-sizing: border-box; width: 100%; }
  .pavra-dialog button { cursor: pointer; }
  .pavra-dialog button:focus-visible, .pavra-dialog input:focus-visible { outline: 2px solid #1a73e8; }
  .pavra-dialog button.main { background: #1a73e8; border-color: #1a73e8; color: #fff; text-align: center; }
  .pavra-dialog button.quiet { border-color: transparent; color: #5f6368; text-align: center; }
  .pavra-note { position: fixed; z-index: 10000; top: calc(env(safe-area-inset-top) + 56px); left: 50%; translate: -50%;
    box-sizing: border-box; width: max-content; max-width: calc(100vw - 32px); padding: 8px 14px; border-radius: 18px;
    font: 13px/1.4 system-ui, sans-serif; text-align: center; color: #fff; background: #3c4043; pointer-events: none; }
`;
const NOTE_MS = 6000;

export interface DialogChoice {
  value: string;
  label: string;
  look?: 'main' | 'quiet';
}

interface DialogRequest {
  title: string;
  text: string;
  choices: DialogChoice[];
  /** A text field for an answer that isn't among the choices. */
  field?: { label: string; type: string; submit: string };
}

let hasStyle = false;

function addStyle() {
  if (!hasStyle) document.head.append(element('style', { textContent: STYLE }));
  hasStyle = true;
}

/** Shows a short notice on top of the page for some seconds. Taps go through it. */
export function showPageNote(text: string): void {
  addStyle();
  const note = element('div', { className: 'pavra-note', role: 'status', textContent: text });
  document.body.append(note);
  setTimeout(() => note.remove(), NOTE_MS);
}

/** Shows a dialog. Resolves to the chosen value or the typed text, or to null if the player closes the dialog. */
export function ask({ title, text, choices, field }: DialogRequest): Promise<string | null> {
  addStyle();
  return new Promise((resolve) => {
    const dialog = element('dialog', { className: 'pavra-dialog' });
    const form = element('form', {});
    let answer: string | null = null;
    const close = (value: string | null) => {
      answer = value;
      dialog.close();
    };

    const button = ({ value, label, look }: DialogChoice) =>
      element('button', { type: 'button', textContent: label, className: look ?? '', onclick: () => close(value) });
    form.append(...choices.map(button));
    if (field) {
      const input = element('input', { type: field.type, placeholder: field.label, required: true });
      input.setAttribute('aria-label', field.label);
      form.append(input, element('button', { type: 'submit', textContent: field.submit, className: 'main' }));
      form.onsubmit = (event) => {
        event.preventDefault();
        close(input.value.trim());
      };
    }
    form.append(
      element('button', { type: 'button', textContent: 'Vazgeç', className: 'quiet', onclick: () => close(null) }),
    );

    dialog.append(element('h2', { textContent: title }), element('p', { textContent: text }), form);
    dialog.setAttribute('aria-label', title);
    dialog.onclose = () => {
      dialog.remove();
      resolve(answer);
    };
    document.body.append(dialog);
    dialog.showModal();
  });
}

function element<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Partial<HTMLElementTagNameMap[Tag]>,
): HTMLElementTagNameMap[Tag] {
  return Object.assign(document.createElement(tag), properties);
}
