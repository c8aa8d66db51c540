using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using JsonObject = System.Collections.Generic.Dictionary<string, object?>;

namespace Quenza.Qdk.Services.Messaging;

/// <content>Operations for contact data and campaign status.</content>
public partial class MessagingService
{
    public override Task<Result<SavePushNotificationContactError>> SavePushNotificationContact(
        PushNotificationPlatform platform, string? productId, string? token, string? locale, Qid? appAuthTarget = null)
    {
        var checks = CombineChecks(
            Preconditions.False(platform == PushNotificationPlatform.Unknown, "Unknown push notification platform"),
            Preconditions.NotNullOrEmpty(productId, "productId"),
            Preconditions.NotNullOrEmpty(token, "token"),
            Preconditions.NotNullOrEmpty(locale, "locale"));
        if (!checks)
        {
            return CreatePreconditionError<SavePushNotificationContactError>(checks.ErrorMessage);
        }

        return SaveContactCommon<SavePushNotificationContactError>(
            PushNotificationChannel,
            appAuthTarget,
            CreateSavePushNotificationContactRequestParameters(platform, productId!, token!, locale!));
    }

    public override Task<Result<SaveEmailContactError>> SaveEmailContact(
        string? emailAddress, string? locale, bool? optedIn = null, string? ipAddress = "", CategoryOptouts? categoryOptouts = null)
    {
        var checks = CombineChecks(
            Preconditions.NotNullOrEmpty(emailAddress, "emailAddress"), Preconditions.NotNullOrEmpty(locale, "locale"));
        if (!checks)
        {
            return CreatePreconditionError<SaveEmailContactError>(checks.ErrorMessage);
        }

        var contact = CreateSaveEmailContactRequestParameters(emailAddress!, locale!, optedOut: !optedIn, ipAddress, categoryOptouts);
        return SaveContactCommon<SaveEmailContactError>(EmailChannel, appAuthTarget: null, contact);
    }

    public override Task<Result<EmailContact, GetEmailContactError>> GetEmailContact(Qid? appAuthQid)
    {
        var checks = CheckAuthentication(appAuthQid);
        if (!checks)
        {
            return CreatePreconditionError<EmailContact, GetEmailContactError>(checks.ErrorMessage);
        }

        return RequestData<EmailContact, GetEmailContactError>(
            WebMethod.Get, $"channel/email/id/{appAuthQid ?? SessionQid}", MessagingUtil.ParseGetEmailContactResponse);
    }

    public override Task<Result<GetEmailVerificationStatusResponse, GetEmailVerificationStatusError>> GetEmailVerificationStatus()
    {
        var checks = CombineChecks(CheckAuthentication(), CheckHasPlayer());
        if (!checks)
        {
            return CreatePreconditionError<GetEmailVerificationStatusResponse, GetEmailVerificationStatusError>(checks.ErrorMessage);
        }

        return RequestData<GetEmailVerificationStatusResponse, GetEmailVerificationStatusError>(
            WebMethod.Get, $"channel/{EmailChannel}/id/{SessionQid}/verify", MessagingUtil.ParseEmailVerificationStatus);
    }

    public override Task<Result<ResendEmailError>> ResendEmail()
    {
        var checks = CombineChecks(CheckAuthentication(), CheckHasPlayer());
        if (!checks)
        {
            return CreatePreconditionError<ResendEmailError>(checks.ErrorMessage);
        }

        return SendCommand<ResendEmailError>(
            WebMethod.Post, $"channel/{EmailChannel}/id/{SessionQid}/resend", new JsonObject { ["event"] = "emailverification" });
    }

    public override Task<Result<GetCampaignStatusResponse, GetCampaignStatusError>> GetCampaignStatus(IReadOnlyList<string>? campaigns)
    {
        var checks = CombineChecks(CheckAuthentication(), Preconditions.NotNull(campaigns));
        if (!checks)
        {
            return CreatePreconditionError<GetCampaignStatusResponse, GetCampaignStatusError>(checks.ErrorMessage);
        }

        return RequestData<GetCampaignStatusResponse, GetCampaignStatusError>(
            WebMethod.Get,
            $"campaign/status?ids={CreateGetCampaignStatusRequestParams(campaigns!)}",
            MessagingUtil.ParseCampaignStatus);
    }

    private static JsonObject CreateSaveEmailContactRequestParameters(
        string emailAddress, string locale, bool? optedOut, string? ipAddress, CategoryOptouts? categoryOptouts)
    {
        var contact = new JsonObject { ["email"] = emailAddress, ["locale"] = locale };
        if (optedOut != null)
        {
            contact["opt_out"] = optedOut.Value ? 1 : 0;
            if (categoryOptouts != null)
            {
                contact["categories"] = categoryOptouts.ToDictionary();
            }
        }

        if (ipAddress != null)
        {
            contact["player_ip"] = ipAddress;
        }

        return contact;
    }

    private static string CreateGetCampaignStatusRequestParams(IReadOnlyList<string> campaigns) =>
        string.Join(',', campaigns.Select(Uri.EscapeDataString));

    private JsonObject CreateSavePushNotificationContactRequestParameters(
        PushNotificationPlatform platform, string productId, string token, string locale) => new()
        {
            ["client_id"] = (int)DeviceInfoBase!.ClientId,
            ["platform"] = platform == PushNotificationPlatform.ApnsSandbox ? "APNS_SANDBOX" : platform.ToString().ToUpperInvariant(),
            ["product_id"] = productId,
            ["token"] = token,
            ["locale"] = locale,
        };

    private Task<Result<TError>> SaveContactCommon<TError>(string channel, Qid? appAuthTarget, JsonObject contact)
        where TError : struct, Enum
    {
        var checks = CheckAuthentication(appAuthTarget);
        if (!checks)
        {
            return CreatePreconditionError<TError>(checks.ErrorMessage);
        }

        return SendCommand<TError>(WebMethod.Put, $"channel/{channel}/id/{appAuthTarget ?? SessionQid}", contact);
    }
}
