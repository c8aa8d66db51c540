using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using JsonResult = Quenza.Qdk.Services.Common.ServiceClientResult<System.Collections.Generic.Dictionary<string, object?>>;
using JsonObject = System.Collections.Generic.Dictionary<string, object?>;

namespace Quenza.Qdk.Services.Messaging;

/// <content>Operations that manage consent to marketing e-mail.</content>
public partial class MessagingService
{
    public override Task<Result<ShowOptInConsentResult, ShowOptInConsentError>> ShouldShowConsentPrompt(
        string? emailAddress, string? ipAddress = "", bool checkForDoubleOptIn = false)
    {
        var checks = CombineChecks(Preconditions.NotNullOrEmpty(emailAddress, "emailAddress"), CheckAuthentication());
        if (!checks)
        {
            return CreatePreconditionError<ShowOptInConsentResult, ShowOptInConsentError>(checks.ErrorMessage);
        }

        var path = checkForDoubleOptIn ? "channel/email/consent_v2" : "channel/email/consent";
        var body = CreateShouldShowConsentPromptParameters(emailAddress!, ipAddress);
        return MessagingUtil.ParseShouldShowConsentPrompt(Send(WebMethod.Post, path, body));
    }

    public override Task<Result<SetConsentBackoffError>> SetConsentBackoff(string? emailAddress)
    {
        var checks = CombineChecks(Preconditions.NotNullOrEmpty(emailAddress, "emailAddress"), CheckAuthentication());
        if (!checks)
        {
            return CreatePreconditionError<SetConsentBackoffError>(checks.ErrorMessage);
        }

        var path = $"channel/{EmailChannel}/address/{EscapePathSegment(emailAddress!)}/backoff";
        return SendCommand<SetConsentBackoffError>(WebMethod.Post, path);
    }

    public override Task<Result<OptInStatusError>> SetOptInStatus(bool optIn, OptOutStatusInputType type, Pid? appAuthPid = null) =>
        SendOptInStatus("optouts", appAuthPid, CreateSendSetOptOutStatusRequestList(AppId, !optIn, type));

    public override Task<Result<OptInStatusError>> SetOptInStatusV2(
        bool optIn, OptOutStatusInputType type, Pid? appAuthPid = null, CategoryOptouts? categoryOptouts = null) =>
        SendOptInStatus("optouts_v2", appAuthPid, CreateSendSetOptOutStatusV2RequestList(AppId, !optIn, type, categoryOptouts));

    public override Task<Result<OptInStatusResult, OptInStatusError>> GetOptInStatus(Pid? appAuthPid = null) =>
        RequestOptInStatus("optouts", appAuthPid, MessagingUtil.ParseOptOutResponse);

    public override Task<Result<OptInStatusV2Result, OptInStatusError>> GetOptInStatusV2(Pid? appAuthPid = null) =>
        RequestOptInStatus("optouts_v2", appAuthPid, MessagingUtil.ParseOptOutV2Response);

    private static JsonObject CreateShouldShowConsentPromptParameters(string emailAddress, string? ipAddress)
    {
        var body = new JsonObject { ["email"] = emailAddress };
        if (ipAddress != null)
        {
            body["player_ip"] = ipAddress;
        }

        return body;
    }

    private static JsonObject CreateSendSetOptOutStatusRequestList(string appId, bool optOut, OptOutStatusInputType type) =>
        new OptOutStatusParams([new OptOutStatus(appId, optOut)], type).ToDictionary(optOut);

    private static JsonObject CreateSendSetOptOutStatusV2RequestList(
        string appId, bool optOut, OptOutStatusInputType type, CategoryOptouts? categoryOptouts) =>
        new OptOutStatusV2Params(new OptOutStatusV2(appId, optOut, categoryOptouts), type).ToDictionary(optOut);

    /// <summary>Escapes a string for use in a URL path, where fewer characters must be escaped than in a query.</summary>
    private static string EscapePathSegment(string text)
    {
        const string AllowedCharacters = "!$&'()*+,;=:@";
        var segment = Uri.EscapeDataString(text);
        foreach (var character in AllowedCharacters)
        {
            segment = segment.Replace(Uri.HexEscape(character), character.ToString(), StringComparison.Ordinal);
        }

        return segment;
    }

    private Task<Result<OptInStatusError>> SendOptInStatus(string path, Pid? appAuthPid, JsonObject body)
    {
        var checks = CheckAuthentication(appAuthPid);
        if (!checks)
        {
            return CreatePreconditionError<OptInStatusError>(checks.ErrorMessage);
        }

        return SendCommand<OptInStatusError>(WebMethod.Post, $"channel/{EmailChannel}/id/{appAuthPid ?? SessionPid}/{path}", body);
    }

    private Task<Result<T, OptInStatusError>> RequestOptInStatus<T>(
        string path, Pid? appAuthPid, Func<Task<JsonResult>, string, Task<Result<T, OptInStatusError>>> readResponse)
    {
        if (!CheckAuthentication(appAuthPid))
        {
            // The failed check has already logged the reason.
            return CreatePreconditionError<T, OptInStatusError>(message: null);
        }

        var response = Send(WebMethod.Get, $"channel/{EmailChannel}/id/{appAuthPid ?? SessionPid}/{path}");
        return readResponse(response, AppId);
    }
}
