using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Core.Network.Rest.Response;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Network.Rest;

/// <summary>Verifies the signatures of responses.</summary>
public static class RestAdapterHelper
{
    public static bool ValidateApiResponse(RestBaseResponse? response, string sharedSecret) =>
        ValidateApiResponse(response, sharedSecret, Logger.Factory.Create(typeof(RestAdapterHelper)));

    /// <summary>Returns whether a response is valid and has the correct signature.</summary>
    internal static bool ValidateApiResponse(RestBaseResponse? response, string sharedSecret, Logger logger)
    {
        var isBodyValid = response?.Validate();
        var hasSignature = !string.IsNullOrEmpty(response?.header);
        if (response == null || isBodyValid != true || !hasSignature)
        {
            logger.Warn("Response validation failed ({0}-{1}-{2})", response?.GetType().Name, isBodyValid, hasSignature);
            return false;
        }

        var signedText = response.CreateValidationString(sharedSecret);
        if (string.IsNullOrEmpty(signedText))
        {
            return false;
        }

        var expectedSignature = RestUtils.CreateSignature(signedText);
        logger.Debug(
            "Response validation debug data:"
            + "\n--- successResponse.Header: '{0}'\n--- md5HeaderReconstructed: '{1}'\n--- base64MD5HeaderReconstructed: '{2}'",
            response.header,
            signedText.ToMD5(),
            expectedSignature);
        return expectedSignature == response.header;
    }
}
