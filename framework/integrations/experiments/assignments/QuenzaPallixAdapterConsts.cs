namespace Vrelworks.Framework.Services.QuenzaPallix;

public static class QuenzaPallixAdapterConsts
{
    /// <param name="id">The ID that the caller chose for the request.</param>
    /// <param name="rawResponse">The response body, or null if the request was sent by the publisher's SDK.</param>
    public delegate void InternalPallixGetAssignmentsSuccessHandler(string id, PallixGetAssignmentsResponse response, string? rawResponse);

    /// <param name="id">The ID that the caller chose for the request.</param>
    /// <param name="rawResponse">The error message of the HTTP request, or null if there is none.</param>
    public delegate void InternalPallixGetAssignmentsErrorHandler(string id, PallixErrorResponse errorResponse, string? rawResponse);

    public static class EnvironmentName
    {
        public const string Production = "production";
        public const string Development = "development";
        public const string Staging = "staging";
    }

    public static class RejectReason
    {
        public const string Unknown = "UNKNOWN";
        public const string InvalidJson = "INVALID_JSON";
    }

    public static class Context
    {
        public const string Name = "QuenzaPallix";
        public const string KeyUseQdkAdapter = "UseQdkAdapter";

        /// <summary>
        /// The name of the configuration context with the secret and the seed for signing requests that do not use the publisher's SDK.
        /// </summary>
        public const string SigningName = "ctx/quenzapallixservice";
        public const string KeySharedSecret = "shared_secret";
        public const string KeySeed = "seed";
    }

    internal static class Api
    {
        public const string Url = "https://api-global.quenza.example/optimize/v3/assignments";
        public const string SdkVersion = "0";

        /// <summary>The request timeout, in seconds.</summary>
        public const float HttpTimeout = 15;
    }
}
