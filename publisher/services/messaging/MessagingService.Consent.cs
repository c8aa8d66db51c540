using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Answer = Quenza.Qdk.Services.Common.ServiceClientResult<System.Collections.Generic.Dictionary<string, object?>>;
using Tree = System.Collections.Generic.Dictionary<string, object?>;

namespace Quenza.Qdk.Services.Messaging;

/// <content>Operations for consent to marketing e-mail.</content>
public partial class MessagingService
{
    public override Task<Result<ShowOptInConsentResult, ShowOptInConsentError>> ShouldShowConsentPrompt(
        string? emailAddress, string? ipAddress = "", bool checkForDoubleOptIn = false)
    {
        var given = All(Preconditions.NotNullOrEmpty(emailAddress, "emailAddress"), IsAuthenticated());
        if (!given)
        {
            return Refuse<ShowOptInConsentResult, ShowOptInConsentError>(given.ErrorMessage);
        }

        return MessagingUtil.ParseShouldShowConsentPrompt(Send(
            WebMethod.Post,
            $"channel/email/consent{(checkForDoubleOptIn ? "_v2" : "")}",
            CreateShouldShowConsentPromptParameters(emailAddress!, ipAddress)));
    }

    public override Task<Result<SetConsentBackoffError>> SetConsentBackoff(string? emailAddress)
    {
        var given = All(Preconditions.NotNullOrEmpty(emailAddress, "emailAddress"), IsAuthenticated());
        return given
            ? Tell<SetConsentBackoffError>(WebMethod.Post, $"channel/{EmailChannel}/address/{AsSegment(emailAddress!)}/backoff")
            : Refuse<SetConsentBackoffError>(given.ErrorMessage);
    }

    public override Task<Result<OptInStatusError>> SetOptInStatus(bool optIn, OptOutStatusInputType type, Pid? appAuthPid = null) =>
        SetStatus("optouts", appAuthPid, CreateSendSetOptOutStatusRequestList(AppId, !optIn, type));

    public override Task<Result<OptInStatusError>> SetOptInStatusV2(
        bool optIn, OptOutStatusInputType type, Pid? appAuthPid = null, CategoryOptouts? categoryOptouts = null) =>
        SetStatus("optouts_v2", appAuthPid, CreateSendSetOptOutStatusV2RequestList(AppId, !optIn, type, categoryOptouts));

    public override Task<Result<OptInStatusResult, OptInStatusError>> GetOptInStatus(Pid? appAuthPid = null) =>
        GetStatus("optouts", appAuthPid, MessagingUtil.ParseOptOutResponse);

    public override Task<Result<OptInStatusV2Result, OptInStatusError>> GetOptInStatusV2(Pid? appAuthPid = null) =>
        GetStatus("optouts_v2", appAuthPid, MessagingUtil.ParseOptOutV2Response);

    private static Tree CreateShouldShowConsentPromptParameters(string emailAddress, string? ipAddress)
    {
        var question = new Tree { ["email"] = emailAddress };
        if (ipAddress != null)
        {
            question["player_ip"] = ipAddress;
        }

        return question;
    }

    private static Tree CreateSendSetOptOutStatusRequestList(string appId, bool optOut, OptOutStatusInputType type) =>
        new OptOutStatusParams([new OptOutStatus(appId, optOut)], type).ToDictionary(optOut);

    private static Tree CreateSendSetOptOutStatusV2RequestList(
        string appId, bool optOut, OptOutStatusInputType type, CategoryOptouts? categoryOptouts) =>
        new OptOutStatusV2Params(new OptOutStatusV2(appId, optOut, categoryOptouts), type).ToDictionary(optOut);

    /// <summary>Escapes a text for the path of a URL, in which fewer characters must be escaped than in a query.</summary>
    private static string AsSegment(string text) => "!$&'()*+,;=:@".Aggregate(
        Uri.EscapeDataString(text), static (segment, sign) => segment.Replace(Uri.HexEscape(sign), $"{sign}", StringComparison.Ordinal));

    private Task<Result<OptInStatusError>> SetStatus(string path, Pid? appAuthPid, Tree choice)
    {
        var given = IsAuthenticated(appAuthPid);
        return given
            ? Tell<OptInStatusError>(WebMethod.Post, $"channel/{EmailChannel}/id/{appAuthPid ?? SessionPid}/{path}", choice)
            : Refuse<OptInStatusError>(given.ErrorMessage);
    }

    private Task<Result<T, OptInStatusError>> GetStatus<T>(
        string path, Pid? appAuthPid, Func<Task<Answer>, string, Task<Result<T, OptInStatusError>>> read) => IsAuthenticated(appAuthPid)
            ? read(Send(WebMethod.Get, $"channel/{EmailChannel}/id/{appAuthPid ?? SessionPid}/{path}"), AppId)
            : Refuse<T, OptInStatusError>(null);
}
