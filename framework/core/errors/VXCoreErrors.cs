/*
 * Pairs the framework's error codes with message formats. VXErrorRepository registers the whole
 * map when it is reset, and VXExceptionHelper looks a format up by code when it builds a message
 * from a source type. Formats with {0} expect one argument; without arguments, the text keeps the
 * literal {0}. A new entry needs a positive, unique code and a non-empty format, because
 * registration throws otherwise.
 */
namespace Vrelworks.Framework.Core.Exceptions;

/// <summary>The error codes of the framework.</summary>
public static class VXCoreErrors
{
    public const int GenericException = 60400001;
    public const int ServiceParametersAreNotSetInContext = 60400002;
    public const int ServiceNotInitializedOrNotFound = 60400003;
    public const int ServiceDependencyNotInitializedOrNotFound = 60400004;
    public const int SdkNotConfiguredProperlyToRun = 60400005;
    public const int SdkSubContextCannotBeValidated = 60400006;
    public const int ParametersNullOrCannotBeValidated = 60400007;
    public const int ResponseNullOrCannotBeValidated = 60400008;
    public const int ServiceSdkCommAdapterIsNotReady = 60400009;
    public const int ServiceSdkCommAdapterError = 60400010;
    public const int ServiceSdkCommAdapterRemoteError = 60400011;
    public const int HttpAdapterException = 60400012;
    public const int ServiceInternalError = 60400013;
    /// <summary>
    /// Reports failed registrations themselves. The repository refuses this code as reserved, so
    /// adding it to ErrorMessageMap would make Reset throw. Its text is passed directly to
    /// VXExceptionHelper instead, which avoids a lookup in the repository that is failing.
    /// </summary>
    public const int ErrorRepositoryCannotRegister = 60400014;
    /// <summary>
    /// Has no entry in the map. Building a message from this code and a source type therefore gives
    /// "[60400015] [message_not_defined]", without the source, so it needs a message of its own.
    /// </summary>
    public const int ServiceCircularDependencyError = 60400015;
    public const int ServiceDeclarationError = 60400016;
    public const int JsonParseError = 60400017;
    public const int RestApiUrlUndefinedError = 60400018;
    public const int RestApiInvalidPathError = 60400019;

    /// <summary>The message formats, keyed by error code. Errors whose code has no format always have their own message.</summary>
    public static Dictionary<int, string> ErrorMessageMap { get; } = new()
    {
        [GenericException] = "An error occured! Details: {0}",
        [ServiceParametersAreNotSetInContext] = "Context parameters are not configured properly for service \"{0}\".",
        [ServiceNotInitializedOrNotFound] = "Somebody is trying to access \"{0}\" but service key not found or service is not ready yet.",
        [ServiceDependencyNotInitializedOrNotFound] = "Service has dependency to \"{0}\" but cannot dependent service is null or not initialized.",
        [SdkNotConfiguredProperlyToRun] = "Service SDK \"{0}\" is not properly configured. Breaking the service initialization.",
        [SdkSubContextCannotBeValidated] = "Service SDK sub context cannot be validated. Details: {0}",
        [ParametersNullOrCannotBeValidated] = "Cannot validate parameters passed. Details: {0}",
        [ResponseNullOrCannotBeValidated] = "Cannot validate response received.",
        [ServiceSdkCommAdapterIsNotReady] = "Service communication adapter is not ready yet for service \"{0}\"",
        [ServiceSdkCommAdapterError] = "An error occured during service adapter call. (details: \"{0}\")",
        [ServiceSdkCommAdapterRemoteError] = "An error occured during service adapter remote call. (details: \"{0}\")",
        [HttpAdapterException] = "Error occured during http adapter remote call. (details: \"{0}\")",
        [ServiceInternalError] = "An internal error occured in the service execution.",
        [JsonParseError] = "Error trying to parse JSON data",
        [RestApiUrlUndefinedError] = "API url is not available for the current environment",
        [RestApiInvalidPathError] = "API path is null or empty",
    };
}
