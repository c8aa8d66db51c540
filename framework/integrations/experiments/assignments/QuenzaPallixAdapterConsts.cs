namespace Vrelworks.Framework.Services.QuenzaPallix;

public static class QuenzaPallixAdapterConsts
{
    /// <param name="id">The caller's own id of the request.</param>
    /// <param name="rawResponse">The answer as it came, where it came as a text.</param>
    public delegate void InternalPallixGetAssignmentsSuccessHandler(string id, PallixGetAssignmentsResponse response, string? rawResponse);

    /// <param name="id">The caller's own id of the request.</param>
    /// <param name="rawResponse">What the transport says went wrong.</param>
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

        /// <summary>What signs the requests that go around the publisher's SDK.</summary>
        public const string SigningName = "ctx/quenzapallixservice";
        public const string KeySharedSecret = "shared_secret";
        public const string KeySeed = "seed";
    }

    internal static class Api
    {
        public const string Url = "https://api-global.quenza.example/optimize/v3/assignments";
        public const string SdkVersion = "0";

        /// <summary>In seconds.</summary>
        public const float HttpTimeout = 15;
    }
}
