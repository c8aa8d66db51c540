using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Infra;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Core.Network.Rest;

/// <summary>What an adapter knows of its backend.</summary>
/// <param name="serviceModuleName">The service's name in log lines, such as "CRM-API".</param>
/// <param name="sharedSecretKey">Signs requests and answers; empty where the backend signs nothing.</param>
/// <param name="urlMapping">The backend's address for each environment.</param>
/// <param name="disableResponseValidation">Takes every answer without looking at its signature.</param>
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

    /// <summary>The address for the current environment, or error 60400018.</summary>
    public string ApiUrl => urlMapping.TryGetValue(ApplicationInfo.Environment, out var url)
        ? url
        : throw VXExceptionHelper.CreateException(VXCoreErrors.RestApiUrlUndefinedError, typeof(RestAdapterData));
}
