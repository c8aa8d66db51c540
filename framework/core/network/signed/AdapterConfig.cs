using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Validation;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Network.Rest;

/// <summary>The configuration for sending signed requests to a backend that has no adapter class of its own.</summary>
public class AdapterConfig : IValidatable
{
    public string? ServiceModuleName;
    public string? SdkVersion;
    public string? Url;
    public Logger? Logger;
    public IHttpAdapter? HttpAdapter;

    /// <summary>The secret that signs requests and responses.</summary>
    public string? SharedS;

    public bool Validate() =>
        !string.IsNullOrEmpty(ServiceModuleName)
        && !string.IsNullOrEmpty(SdkVersion)
        && !string.IsNullOrEmpty(Url)
        && !string.IsNullOrEmpty(SharedS)
        && Logger != null
        && HttpAdapter != null;
}
