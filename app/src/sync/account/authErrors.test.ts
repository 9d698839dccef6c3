/*
 * Runs tables of inputs through the validators and the failure mapping, and pins which dictionary
 * key comes back, or null where nothing is wrong.
 */
import { expect, test } from 'vitest';
import { mapAuthError, validateEmail, validateOtp, validatePassword } from './authErrors';

test.each([
  [validateEmail, '', 'emailRequired'],
  [validateEmail, ' mia@x.example', 'invalidEmail'],
  [validateEmail, 'mia@localhost', 'invalidEmail'],
  [validateEmail, 'mia@x.example', null],
  [validatePassword, '', 'passwordRequired'],
  [validatePassword, '12345', 'passwordTooShort'],
  [validatePassword, 'a\nb c d', null],
  [validateOtp, undefined, 'otpRequired'],
  [validateOtp, '1234567', 'otpInvalid'],
  [validateOtp, '12345678', null],
])('%o says of %j: %s', (validate, input, key) => {
  // A null key passes through `&&` unchanged, so these rows expect null itself, not a prefixed
  // text.
  expect(validate(input)).toBe(key && `data.sync.errors.${key}`);
});

// The second row fits two entries, one by its code and a later one by its message, and so pins
// that the order of the table decides.
test.each([
  [{ message: 'INVALID LOGIN CREDENTIALS' }, 'invalidCredentials'],
  [{ message: 'email not confirmed', code: 'otp_expired' }, 'otpExpired'],
  [{ message: 'Anything', name: 'TypeError' }, 'networkError'],
  [{ message: 'NetworkError when attempting to fetch resource.', status: 0 }, 'networkError'],
  [{ message: '{}', status: 503 }, 'serviceUnavailable'],
  [{ code: 'cloud_not_configured' }, 'generic'],
  ['thrown', 'generic'],
  [null, null],
])('the failure %j is told as %s', (failure, key) => {
  expect(mapAuthError(failure)).toBe(key && `data.sync.errors.${key}`);
});
