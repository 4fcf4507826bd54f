import type { FastifyInstance } from 'fastify';
import { endSessions, requireSignIn } from './accounts';
import { ageToday } from './calendar';
import { TERMS_VERSION } from './config';
import { bodyFields } from './input';
import { ownUserRecord } from './players';
import { refuse } from './refusal';
import type { Service } from './service';
import type { Account } from './state';

const ADULT_AGE = 18;
const LOCK_MS = 24 * 3_600_000;

const requirementsOf = (player: Account) => ({
  ageRequired: player.birthDate === '',
  consentRequired: player.termsVersion !== TERMS_VERSION,
  termsVersion: TERMS_VERSION,
});

/** Refuses players who haven't entered their birth date or accepted the current terms yet. */
export function requireCompliance(player: Account) {
  const { ageRequired, consentRequired } = requirementsOf(player);
  if (ageRequired || consentRequired) refuse(403, 'consent_required', 'consent_required');
}

export function complianceRoutes(app: FastifyInstance, service: Service) {
  const { lockedDevices } = service.state;

  const lockOf = (deviceId: unknown) => {
    const until = typeof deviceId === 'string' ? (lockedDevices.get(deviceId) ?? 0) : 0;
    return until > Date.now() ? new Date(until).toISOString() : '';
  };

  app.get(
    '/v1/me/compliance',
    requireSignIn(service, (player, request) => {
      const { deviceId } = request.query as { deviceId?: string };
      return { ...requirementsOf(player), deviceLockedUntil: lockOf(deviceId) };
    }),
  );

  app.post(
    '/v1/me/compliance',
    requireSignIn(service, (player, request) => {
      const { birthDate, adult, terms, deviceId } = bodyFields(request.body);
      if (typeof deviceId !== 'string' || !/^[\w-]{16,128}$/.test(deviceId)) return refuse(422, 'device_invalid');
      const lock = player.birthDate === '' ? lockOf(deviceId) : '';
      if (lock) refuse(403, `underage_locked:${lock}`, 'underage');
      // The player has entered an under-age birth date, probably on another phone. Don't refuse with "underage" here,
      // or the app would lock this phone for its owner, too.
      if (player.underageUntil > Date.now()) refuse(409, 'birth_date_locked');

      if (birthDate !== undefined && birthDate !== '') {
        if (player.birthDate !== '' && birthDate !== player.birthDate) refuse(409, 'birth_date_locked');
        const age = ageToday(birthDate) ?? refuse(422, 'birth_date_invalid');
        if (age < ADULT_AGE) {
          // Until the lock ends, the service accepts no new birth date with this `deviceId`, and none for this account.
          const until = Date.now() + LOCK_MS;
          lockedDevices.set(deviceId, until);
          player.underageUntil = until;
          endSessions(service, player);
          refuse(403, `underage_locked:${new Date(until).toISOString()}`, 'underage');
        }
        if (adult === true) Object.assign(player, { birthDate, age });
      }
      if (terms === true && player.birthDate !== '') player.termsVersion = TERMS_VERSION;
      service.changed();
      return { user: ownUserRecord(service, player), ...requirementsOf(player) };
    }),
  );
}
