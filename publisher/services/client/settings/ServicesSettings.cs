using Quenza.Core.Util;

namespace Quenza.Qdk.Services.Common;

/// <summary>For which application, and how, the publisher's services are spoken to. Made by its builder.</summary>
public partial class ServicesSettings
{
    /// <summary>The address to which the paths of each environment are added.</summary>
    public static readonly IReadOnlyDictionary<QuenzaServicesEnvironment, string> QuenzaServicesUrls =
        new Dictionary<QuenzaServicesEnvironment, string>
        {
            [QuenzaServicesEnvironment.Production] = "https://api.quenza.example/",
            [QuenzaServicesEnvironment.Staging] = "https://api-staging.quenza.example/",
            [QuenzaServicesEnvironment.Internal] = "https://api-internal.quenza.example/",
            [QuenzaServicesEnvironment.GlobalAccelerator] = "https://api-global.quenza.example/",
        }.AsReadOnly();

    /// <summary>Where tokens of other systems are turned into sessions.</summary>
    internal const string ExternalServicesUrl = "https://api-external.quenza.example/";

    public string? QuenzaAppId { get; private set; }

    public string? QuenzaServiceUrl { get; private set; }

    /// <summary>How long a request may take; without limit when it is not positive.</summary>
    public TimeSpan ServiceTimeoutTimeSpan { get; private set; }

    /// <summary>Where time-outs arrive.</summary>
    public ThreadDispatcherBase? ThreadDispatcher { get; private set; }

    /// <summary>The length in bytes from which on bodies are compressed; none for never.</summary>
    public uint? MinimumCompressionLength { get; private set; } = Builder.DefaultCompressionLength;

    public QuenzaServicesEnvironment QuenzaServicesEnvironment { get; private set; }

    /// <summary>Whether an answer without a text counts as a success.</summary>
    public bool AllowNullHttpResponses { get; private set; }

    /// <summary>Whether each attempt of a request gets the whole time-out.</summary>
    public bool TimeoutExcludesPreparationTasks { get; private set; }
}
