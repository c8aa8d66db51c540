using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Tree = System.Collections.Generic.Dictionary<string, object?>;

namespace Quenza.Qdk.Services.Messaging;

/// <content>Operations for contact data and for the status of campaigns.</content>
public partial class MessagingService
{
    public override Task<Result<SavePushNotificationContactError>> SavePushNotificationContact(
        PushNotificationPlatform platform, string? productId, string? token, string? locale, Qid? appAuthTarget = null)
    {
        var given = All(
            Preconditions.False(platform == PushNotificationPlatform.Unknown, "Unknown push notification platform"),
            Preconditions.NotNullOrEmpty(productId, "productId"),
            Preconditions.NotNullOrEmpty(token, "token"),
            Preconditions.NotNullOrEmpty(locale, "locale"));
        return given
            ? SaveContactCommon<SavePushNotificationContactError>(
                PushNotificationChannel,
                appAuthTarget,
                CreateSavePushNotificationContactRequestParameters(platform, productId!, token!, locale!))
            : Refuse<SavePushNotificationContactError>(given.ErrorMessage);
    }

    public override Task<Result<SaveEmailContactError>> SaveEmailContact(
        string? emailAddress, string? locale, bool? optedIn = null, string? ipAddress = "", CategoryOptouts? categoryOptouts = null)
    {
        var given = All(Preconditions.NotNullOrEmpty(emailAddress, "emailAddress"), Preconditions.NotNullOrEmpty(locale, "locale"));
        return given
            ? SaveContactCommon<SaveEmailContactError>(
                EmailChannel, null, CreateSaveEmailContactRequestParameters(emailAddress!, locale!, !optedIn, ipAddress, categoryOptouts))
            : Refuse<SaveEmailContactError>(given.ErrorMessage);
    }

    public override Task<Result<EmailContact, GetEmailContactError>> GetEmailContact(Qid? appAuthQid)
    {
        var given = IsAuthenticated(appAuthQid);
        return given
            ? Ask<EmailContact, GetEmailContactError>(
                WebMethod.Get, $"channel/email/id/{appAuthQid ?? SessionQid}", MessagingUtil.ParseGetEmailContactResponse)
            : Refuse<EmailContact, GetEmailContactError>(given.ErrorMessage);
    }

    public override Task<Result<GetEmailVerificationStatusResponse, GetEmailVerificationStatusError>> GetEmailVerificationStatus()
    {
        var given = All(IsAuthenticated(), HasPlayer());
        return given
            ? Ask<GetEmailVerificationStatusResponse, GetEmailVerificationStatusError>(
                WebMethod.Get, $"channel/{EmailChannel}/id/{SessionQid}/verify", MessagingUtil.ParseEmailVerificationStatus)
            : Refuse<GetEmailVerificationStatusResponse, GetEmailVerificationStatusError>(given.ErrorMessage);
    }

    public override Task<Result<ResendEmailError>> ResendEmail()
    {
        var given = All(IsAuthenticated(), HasPlayer());
        return given
            ? Tell<ResendEmailError>(
                WebMethod.Post, $"channel/{EmailChannel}/id/{SessionQid}/resend", new Tree { ["event"] = "emailverification" })
            : Refuse<ResendEmailError>(given.ErrorMessage);
    }

    public override Task<Result<GetCampaignStatusResponse, GetCampaignStatusError>> GetCampaignStatus(IReadOnlyList<string>? campaigns)
    {
        var given = All(IsAuthenticated(), Preconditions.NotNull(campaigns));
        return given
            ? Ask<GetCampaignStatusResponse, GetCampaignStatusError>(
                WebMethod.Get,
                $"campaign/status?ids={CreateGetCampaignStatusRequestParams(campaigns!)}",
                MessagingUtil.ParseCampaignStatus)
            : Refuse<GetCampaignStatusResponse, GetCampaignStatusError>(given.ErrorMessage);
    }

    private static Tree CreateSaveEmailContactRequestParameters(
        string emailAddress, string locale, bool? optedOut, string? ipAddress, CategoryOptouts? categoryOptouts)
    {
        var contact = new Tree { ["email"] = emailAddress, ["locale"] = locale };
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

    private Tree CreateSavePushNotificationContactRequestParameters(
        PushNotificationPlatform platform, string productId, string token, string locale) => new()
        {
            ["client_id"] = (int)DeviceInfoBase!.ClientId,
            ["platform"] = platform == PushNotificationPlatform.ApnsSandbox ? "APNS_SANDBOX" : platform.ToString().ToUpperInvariant(),
            ["product_id"] = productId,
            ["token"] = token,
            ["locale"] = locale,
        };

    private Task<Result<TError>> SaveContactCommon<TError>(string channel, Qid? appAuthTarget, Tree contact)
        where TError : struct, Enum
    {
        var given = IsAuthenticated(appAuthTarget);
        return given
            ? Tell<TError>(WebMethod.Put, $"channel/{channel}/id/{appAuthTarget ?? SessionQid}", contact)
            : Refuse<TError>(given.ErrorMessage);
    }
}
