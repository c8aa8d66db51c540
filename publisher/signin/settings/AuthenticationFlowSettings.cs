using Quenza.Core.ErrorHandling;

namespace Quenza.Authentication;

/// <summary>How players sign in: who answers the questions, and what is sent along. <see cref="Builder"/> makes one.</summary>
public sealed class AuthenticationFlowSettings
{
    /// <summary>Decides whether an account that was found without a question is taken up again.</summary>
    public Func<FrictionlessRecovery, Task<FrictionlessRecoveryChoice>>? HandleFrictionlessRecovery { get; set; }

    public string? Locale { get; set; }

    /// <summary>Keeps no token for other apps of the publisher.</summary>
    public bool DisableSso { get; set; }

    /// <summary>What is sent along with requests to the identity service.</summary>
    public IReadOnlyDictionary<string, string>? CustomAttributes { get; set; }

    /// <summary>Go before <see cref="AuthenticationFlowCallbacks"/> when both are there.</summary>
    public AuthenticationFlowCallbacksBase? AuthFlowCallbacksLegacy { get; set; }

    public V2.AuthenticationFlowCallbacksBase? AuthenticationFlowCallbacks { get; set; }

    public void ChangeLocale(string locale) => Locale = locale;

    /// <summary>Gathers settings; what is not set has a sensible value.</summary>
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

        /// <summary>Takes both or neither.</summary>
        public Builder(V2.AuthenticationFlowCallbacksBase? callbacks, AuthenticationFlowCallbacksBase? callbacksLegacy)
        {
            var checks = default(MultiPreconditions);
            checks.NotNull(callbacks, "callbacks");
            checks.NotNull(callbacksLegacy, "callbacksLegacy");
            if (checks.IsSuccessful)
            {
                (AuthenticationFlowCallbacks, AuthFlowCallbacksLegacy) = (callbacks, callbacksLegacy);
            }
        }

        public Builder(AuthenticationFlowSettings? settings)
        {
            var checks = default(MultiPreconditions);
            checks.NotNull(settings, "settings");
            checks.NotNullOrEmpty(settings?.Locale, "locale");
            if (checks.IsSuccessful)
            {
                HandleFrictionlessRecovery = settings!.HandleFrictionlessRecovery;
                (Locale, DisableSso, CustomAttributes) = (settings.Locale, settings.DisableSso, settings.CustomAttributes);
                (AuthFlowCallbacksLegacy, AuthenticationFlowCallbacks) = (settings.AuthFlowCallbacksLegacy, settings.AuthenticationFlowCallbacks);
            }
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
