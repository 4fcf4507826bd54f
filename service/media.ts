/**
 * Pictures are stored without the address of the service, since every phone reaches it under its own. An answer names
 * them with the address that the question was sent to.
 */
export const withMediaAddress = (json: string, address: string) => json.replaceAll('"/media/', `"${address}/media/`);
