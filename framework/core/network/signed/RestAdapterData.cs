using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Infra;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Core.Network.Rest;

/// <summary>The name, URLs and secret of a backend, for the adapter that sends requests to it.</summary>
/// <param name="serviceModuleName">The service's name in log lines, such as "CRM-API".</param>
/// <param name="sharedSecretKey">
/// The secret that signs requests and responses, or an empty string if the backend uses no signatures.
/// </param>
/// <param name="urlMapping">The URL of the backend in each environment.</param>
/// <param name="disableResponseValidation">Whether to accept all responses without checking their signature.</param>
public class RestAdapterData(
    string serviceModuleName,
    string sdkVersion,
    string sharedSecretKey,
    IReadOnlyDictionary<Environment, string> urlMapping,
    bool disableResponseValidation = false)
{
    public string ServiceModuleName => serviceModuleName;

    public string SdkVersion => sdkVersion;

    public string SharedSecretKey => sharedSecretKey;

    public bool DisableResponseValidation => disableResponseValidation;

    /// <summary>The URL of the backend in the current environment. Throws if there is none.</summary>
    public string ApiUrl => urlMapping.TryGetValue(ApplicationInfo.Environment, out var url)
        ? url
        : throw VXExceptionHelper.CreateException(VXCoreErrors.RestApiUrlUndefinedError, typeof(RestAdapterData));
}
