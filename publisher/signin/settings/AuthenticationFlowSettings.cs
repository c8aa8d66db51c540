using Quenza.Core.ErrorHandling;

namespace Quenza.Authentication;

/// <summary>The settings for the sign-in flow, including the application's callbacks. Created by <see cref="Builder"/>.</summary>
public sealed class AuthenticationFlowSettings
{
    /// <summary>Called to decide whether to use an existing login that was found without asking the player.</summary>
    public Func<FrictionlessRecovery, Task<FrictionlessRecoveryChoice>>? HandleFrictionlessRecovery { get; set; }

    public string? Locale { get; set; }

    /// <summary>Whether single sign-on with the publisher's other apps on this device is disabled.</summary>
    public bool DisableSso { get; set; }

    /// <summary>Additional attributes to send with requests to the identity service.</summary>
    public IReadOnlyDictionary<string, string>? CustomAttributes { get; set; }

    /// <summary>The legacy API callbacks. If set, they are used instead of <see cref="AuthenticationFlowCallbacks"/>.</summary>
    public AuthenticationFlowCallbacksBase? AuthFlowCallbacksLegacy { get; set; }

    public V2.AuthenticationFlowCallbacksBase? AuthenticationFlowCallbacks { get; set; }

    public void ChangeLocale(string locale) => Locale = locale;

    /// <summary>Builds the settings. Properties that are not set have default values.</summary>
    public sealed class Builder
    {
        public Builder(AuthenticationFlowCallbacksBase? callbacksLegacy)
        {
            if (Preconditions.NotNull(callbacksLegacy, "callbacksLegacy"))
            {
                AuthFlowCallbacksLegacy = callbacksLegacy;
            }
        }

        public Builder(V2.AuthenticationFlowCallbacksBase? callbacks)
        {
            if (Preconditions.NotNull(callbacks, "callbacks"))
            {
                AuthenticationFlowCallbacks = callbacks;
            }
        }

        /// <summary>
        /// Creates a builder with both the current and the legacy callbacks. If either is null, logs an error and sets neither.
        /// </summary>
        public Builder(V2.AuthenticationFlowCallbacksBase? callbacks, AuthenticationFlowCallbacksBase? callbacksLegacy)
        {
            var checks = default(MultiPreconditions);
            checks.NotNull(callbacks, "callbacks");
            checks.NotNull(callbacksLegacy, "callbacksLegacy");
            if (checks.IsSuccessful)
            {
                AuthenticationFlowCallbacks = callbacks;
                AuthFlowCallbacksLegacy = callbacksLegacy;
            }
        }

        public Builder(AuthenticationFlowSettings? settings)
        {
            var checks = default(MultiPreconditions);
            checks.NotNull(settings, "settings");
            checks.NotNullOrEmpty(settings?.Locale, "locale");
            if (!checks.IsSuccessful)
            {
                return;
            }

            HandleFrictionlessRecovery = settings!.HandleFrictionlessRecovery;
            Locale = settings.Locale;
            DisableSso = settings.DisableSso;
            CustomAttributes = settings.CustomAttributes;
            AuthFlowCallbacksLegacy = settings.AuthFlowCallbacksLegacy;
            AuthenticationFlowCallbacks = settings.AuthenticationFlowCallbacks;
        }

        public Func<FrictionlessRecovery, Task<FrictionlessRecoveryChoice>>? HandleFrictionlessRecovery { get; set; } =
            static _ => Task.FromResult(FrictionlessRecoveryChoice.RecoverOrCreateAttached);

        public string? Locale { get; set; } = "en_US";

        public bool DisableSso { get; set; }

        public IReadOnlyDictionary<string, string>? CustomAttributes { get; set; }

        public AuthenticationFlowCallbacksBase? AuthFlowCallbacksLegacy { get; set; }

        public V2.AuthenticationFlowCallbacksBase? AuthenticationFlowCallbacks { get; set; }

        public AuthenticationFlowSettings Build() => new()
        {
            HandleFrictionlessRecovery = HandleFrictionlessRecovery,
            Locale = Locale,
            DisableSso = DisableSso,
            CustomAttributes = CustomAttributes,
            AuthFlowCallbacksLegacy = AuthFlowCallbacksLegacy,
            AuthenticationFlowCallbacks = AuthenticationFlowCallbacks,
        };
    }
}
