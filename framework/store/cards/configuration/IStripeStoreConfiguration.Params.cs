using Nexo;

namespace Quenza.Nexo.IAP;

/// <content>Defines the configuration as a single object.</content>
public partial interface IStripeStoreConfiguration
{
    /// <summary>
    /// The configuration of the store for card payments: the player, their country and currency, timeouts and retries. Created with
    /// <see cref="Builder"/>.
    /// </summary>
    class StripeConfigurationParams
    {
        private StripeConfigurationParams()
        {
        }

        /// <summary>The token that authenticates the player.</summary>
        public string? Token { get; set; }

        /// <summary>The ID of the app or network. Only needed if <see cref="Token"/> is not a JWT.</summary>
        public string? AppId { get; set; }

        /// <inheritdoc cref="AppId"/>
        public int? NetworkId { get; set; }

        public bool ShouldDisplayProductDescription { get; set; } = true;

        public long? PlayerId { get; set; }

        public int ClientId { get; set; } = 514;

        public string? Locale { get; set; } = "en_US";

        public string? Country { get; set; } = "USA";

        public string? Currency { get; set; } = "USD";

        public TimeSpan NetworkTimeout { get; set; } = TimeSpan.FromSeconds(30);

        public TimeSpan InitialRetryDelay { get; set; } = TimeSpan.FromSeconds(1);

        public TimeSpan MaxRetryDelay { get; set; } = TimeSpan.FromSeconds(10);

        public double RetryDelayMultiplier { get; set; } = 2;

        public int MaxRetries { get; set; } = 3;

        /// <summary>The names of the accepted payment methods, as defined in <see cref="Vendors"/>.</summary>
        public List<string>? StripeVendors { get; set; } = Vendors.All;

        /// <summary>Called with each log line of the store. Set it to null to turn off logging.</summary>
        public Action<string> LogAction
        {
            get;
            set => field = value ?? (static _ => { });
        } = EngineConsole.Log;

        /// <summary>Called when a purchase has failed, or has been cancelled or refused.</summary>
        public Action<FailedTransactionInfo>? OnPurchaseFailed { get; set; }

        /// <summary>
        /// Builds the configuration. <see cref="Build"/> always returns the same instance, which later calls to the builder still change.
        /// </summary>
        public class Builder
        {
            private static readonly TimeSpan MinDelay = TimeSpan.FromSeconds(1);
            private readonly StripeConfigurationParams _params = new();

            public StripeConfigurationParams Build() => _params;

            public Builder SetToken(string? token) => Set(() => _params.Token = token);

            public Builder SetAppId(string? appId) => Set(() => _params.AppId = appId);

            public Builder SetNetworkId(int? networkId) => Set(() => _params.NetworkId = networkId);

            public Builder SetShouldDisplayProductDescription(bool shouldDisplay) =>
                Set(() => _params.ShouldDisplayProductDescription = shouldDisplay);

            public Builder SetPlayerId(long? playerId) => Set(() => _params.PlayerId = playerId);

            public Builder SetClientId(int clientId) => Set(() => _params.ClientId = clientId);

            public Builder SetLocale(string? locale) => Set(() => _params.Locale = locale);

            public Builder SetCountry(string? country) => Set(() => _params.Country = country);

            public Builder SetCurrency(string? currency) => Set(() => _params.Currency = currency);

            public Builder SetNetworkTimeout(TimeSpan timeout) => Set(() => _params.NetworkTimeout = timeout);

            public Builder SetVendors(List<string>? vendors) => Set(() => _params.StripeVendors = vendors);

            public Builder SetLogAction(Action<string>? action) => Set(() => _params.LogAction = action!);

            public Builder SetOnPurchaseFailed(Action<FailedTransactionInfo>? onFailed) => Set(() => _params.OnPurchaseFailed = onFailed);

            public Builder SetInitialRetryDelay(TimeSpan initialDelay) =>
                Set(() => _params.InitialRetryDelay = initialDelay > TimeSpan.Zero ? initialDelay : MinDelay);

            public Builder SetMaxRetryDelay(TimeSpan maxDelay) =>
                Set(() => _params.MaxRetryDelay = maxDelay > MinDelay ? maxDelay : MinDelay);

            public Builder SetRetryDelayMultiplier(double delayMultiplier) =>
                Set(() => _params.RetryDelayMultiplier = delayMultiplier > 1 ? delayMultiplier : 1);

            public Builder SetMaxRetries(int maxRetries) => Set(() => _params.MaxRetries = Math.Max(0, maxRetries));

            private Builder Set(Action change)
            {
                change();
                return this;
            }
        }
    }
}
