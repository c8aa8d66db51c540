using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

public partial class ServicesSettings
{
    /// <summary>Creates settings. Properties that are not set keep their default values.</summary>
    public class Builder
    {
        internal const uint DefaultCompressionLength = 512;

        public Builder()
        {
        }

        /// <summary>
        /// Creates a builder that starts with the values of existing settings, except for <see cref="AllowNullHttpResponses"/>.
        /// </summary>
        public Builder(ServicesSettings settings)
        {
            QuenzaAppId = settings.QuenzaAppId;
            QuenzaServiceUrl = settings.QuenzaServiceUrl;
            ServiceTimeoutTimeSpan = settings.ServiceTimeoutTimeSpan;
            ThreadDispatcher = settings.ThreadDispatcher;
            MinimumCompressionLength = settings.MinimumCompressionLength;
            QuenzaServicesEnvironment = settings.QuenzaServicesEnvironment;
            TimeoutExcludesPreparationTasks = settings.TimeoutExcludesPreparationTasks;
        }

        public string? QuenzaAppId { get; set; }

        /// <summary>The URL of the gateway, or null to use the URL of the environment.</summary>
        public string? QuenzaServiceUrl { get; set; }

        public TimeSpan ServiceTimeoutTimeSpan { get; set; } = TimeSpan.FromSeconds(10);

        public ThreadDispatcherBase? ThreadDispatcher { get; set; }

        public uint? MinimumCompressionLength { get; set; } = DefaultCompressionLength;

        public QuenzaServicesEnvironment QuenzaServicesEnvironment { get; set; }

        public bool AllowNullHttpResponses { get; set; }

        public bool TimeoutExcludesPreparationTasks { get; set; }

        /// <summary>Whether the URL may differ from that of the environment without causing a warning.</summary>
        public bool AllowCustomServiceUrl { get; set; }

        /// <summary>Creates the settings. Invalid values are logged, but do not prevent the settings from being created.</summary>
        public ServicesSettings Build()
        {
            Preconditions.NotNull(QuenzaAppId, "ServicesSettings.QuenzaAppId");
            Preconditions.False(ServiceTimeoutTimeSpan < TimeSpan.Zero, "ServiceTimeoutTimeSpan is negative.");
            SetAndCheckUrl();
            return new ServicesSettings
            {
                QuenzaAppId = QuenzaAppId,
                QuenzaServiceUrl = QuenzaServiceUrl,
                ServiceTimeoutTimeSpan = ServiceTimeoutTimeSpan,
                ThreadDispatcher = ThreadDispatcher,
                MinimumCompressionLength = MinimumCompressionLength,
                QuenzaServicesEnvironment = QuenzaServicesEnvironment,
                AllowNullHttpResponses = AllowNullHttpResponses,
                TimeoutExcludesPreparationTasks = TimeoutExcludesPreparationTasks,
            };
        }

        private void SetAndCheckUrl()
        {
            if (string.IsNullOrEmpty(QuenzaServiceUrl))
            {
                QuenzaServiceUrl = QuenzaServicesUrls[QuenzaServicesEnvironment];
            }
            else if (!AllowCustomServiceUrl && QuenzaServiceUrl != QuenzaServicesUrls[QuenzaServicesEnvironment])
            {
                Log<ServicesSettings>.Warn(
                    "ServiceSettings.Build(): QuenzaServiceUrl={0} does not match {1}.", QuenzaServiceUrl, QuenzaServicesEnvironment);
            }
        }
    }
}
