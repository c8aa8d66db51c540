using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>Settings for requests to the publisher's services, such as the URL and the timeout. Created by <see cref="Builder"/>.</summary>
public partial class ServicesSettings
{
    /// <summary>The base URL of each environment.</summary>
    public static readonly IReadOnlyDictionary<QuenzaServicesEnvironment, string> QuenzaServicesUrls =
        new Dictionary<QuenzaServicesEnvironment, string>
        {
            [QuenzaServicesEnvironment.Production] = "https://api.quenza.example/",
            [QuenzaServicesEnvironment.Staging] = "https://api-staging.quenza.example/",
            [QuenzaServicesEnvironment.Internal] = "https://api-internal.quenza.example/",
            [QuenzaServicesEnvironment.GlobalAccelerator] = "https://api-global.quenza.example/",
        }.AsReadOnly();

    /// <summary>The base URL for exchanging another system's JWT for a session.</summary>
    internal const string ExternalServicesUrl = "https://api-external.quenza.example/";

    public string? QuenzaAppId { get; private set; }

    public string? QuenzaServiceUrl { get; private set; }

    /// <summary>The time limit for a whole request. If the value is zero or less, only the timeouts of the web client apply.</summary>
    public TimeSpan ServiceTimeoutTimeSpan { get; private set; }

    /// <summary>The dispatcher on which timeouts are reported.</summary>
    public ThreadDispatcherBase? ThreadDispatcher { get; private set; }

    /// <summary>The minimum length of request bodies to compress, in bytes, or null to never compress them.</summary>
    public uint? MinimumCompressionLength { get; private set; } = Builder.DefaultCompressionLength;

    public QuenzaServicesEnvironment QuenzaServicesEnvironment { get; private set; }

    /// <summary>Whether a response without text counts as successful.</summary>
    public bool AllowNullHttpResponses { get; private set; }

    /// <summary>
    /// Whether the web client's timeout applies to each attempt separately, instead of to all attempts together. Does not affect
    /// <see cref="ServiceTimeoutTimeSpan"/>.
    /// </summary>
    public bool TimeoutExcludesPreparationTasks { get; private set; }
}
