using Vrelworks.Framework.Core.Network.Rest.Response;

namespace Vrelworks.Framework.Core.Network.Rest;

public static class RestConsts
{
    public const string PayloadKeyResponseStatus = "status";
    public const string PayloadKeyResponseStatusSuccess = "ok";
    public const string PayloadKeyResponseStatusError = "error";

    /// <summary>Called with the response to a successful request.</summary>
    public delegate void InternalSuccessHandler<in T>(T response);

    /// <summary>Called with the error of a failed request.</summary>
    public delegate void InternalErrorHandler(RestErrorResponse response);

    /// <summary>The error codes of the backends. <see cref="Unknown"/> is also used for errors that the client detects.</summary>
    public static class RemoteCoreErrorCodes
    {
        public const int Unknown = 10000;
        public const int NotFound = 10001;
        public const int UnderMaintenance = 10002;
        public const int CouldNotCreateResponse = 10003;
        public const int CouldNotCreateJsonResponse = 10004;
        public const int CouldNotReadBody = 10005;
        public const int InvalidRequest = 10006;
        public const int InvalidData = 10007;
        public const int DuplicateData = 10008;
    }
}
