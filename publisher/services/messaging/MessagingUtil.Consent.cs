using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using JsonResult = Quenza.Qdk.Services.Common.ServiceClientResult<System.Collections.Generic.Dictionary<string, object?>>;
using JsonObject = System.Collections.Generic.Dictionary<string, object?>;

namespace Quenza.Qdk.Services.Messaging;

/// <content>Reads responses about consent to marketing e-mail. Error messages name the missing value.</content>
public static partial class MessagingUtil
{
    // The value of "opt_out" if the player has refused marketing e-mail.
    private const int OptedOut = 1;

    public static Task<Result<ShowOptInConsentResult, ShowOptInConsentError>> ParseShouldShowConsentPrompt(Task<JsonResult> task) =>
        ReadWithErrorMessage(task, ShowOptInConsentError.Unknown, ShowOptInConsentError.InternalError, ReadConsentPrompt);

    /// <summary>Parses a response that specifies whether a player wants to receive an application's marketing e-mail.</summary>
    /// <remarks>A general refusal applies to all applications. Otherwise, the first entry for the application is used.</remarks>
    public static Task<Result<OptInStatusResult, OptInStatusError>> ParseOptOutResponse(Task<JsonResult> task, string appId) =>
        ParseDataResponse(task, appId, OptInStatusError.Unknown, OptInStatusError.InternalError);

    /// <inheritdoc cref="ParseOptOutResponse"/>
    public static Task<Result<OptInStatusV2Result, OptInStatusError>> ParseOptOutV2Response(Task<JsonResult> task, string appId) =>
        ParseDataResponseV2(task, appId, OptInStatusError.Unknown, OptInStatusError.InternalError);

    public static Task<Result<OptInStatusResult, TError>> ParseDataResponse<TError>(
        Task<JsonResult> task, string appId, TError unknownError, TError internalError) =>
        ReadWithErrorMessage(task, unknownError, internalError, response => ReadOptInStatus(response, appId));

    public static Task<Result<OptInStatusV2Result, TError>> ParseDataResponseV2<TError>(
        Task<JsonResult> task, string appId, TError unknownError, TError internalError) =>
        ReadWithErrorMessage(task, unknownError, internalError, response => ReadOptInStatusV2(response, appId));

    private static Task<Result<TValue, TError>> ReadWithErrorMessage<TValue, TError>(
        Task<JsonResult> task, TError unknownError, TError internalError, Func<JsonObject, (TValue? Value, string? Error)> readResponse) =>
        ServiceUtils.CheckIfResponseSuccessful(task, unknownError, internalError).CallbackOrForwardErrors(endedTask =>
        {
            var statusResult = endedTask.Result;
            if (!statusResult.IsSuccessful)
            {
                return Result<TValue, TError>.Error(internalError, statusResult.ErrorInfo?.Message ?? "");
            }

            var (value, errorMessage) = readResponse(task.Result.ResponseValue!);
            return errorMessage == null
                ? Result<TValue, TError>.Success(value!)
                : Result<TValue, TError>.Error(internalError, errorMessage);
        });

    private static (ShowOptInConsentResult? Value, string? Error) ReadConsentPrompt(JsonObject response)
    {
        var data = CollectionsUtil.GetDictionaryOrDefault(response, "data");
        var askConsent = CollectionsUtil.GetNullableBool(data, "ask_consent", defaultValue: null);
        if (askConsent == null)
        {
            return (Value: null, Error: "unable to get ask_consent");
        }

        var reason = CollectionsUtil.GetString(data, "reason", defaultValue: null);
        if (reason == null)
        {
            return (Value: null, Error: "unable to get reason");
        }

        var askDoubleConsent = CollectionsUtil.GetBool(data, "ask_double_consent", defaultValue: false);
        return (new ShowOptInConsentResult(askConsent.Value, reason, askDoubleConsent), Error: null);
    }

    private static (OptInStatusResult? Value, string? Error) ReadOptInStatus(JsonObject response, string appId)
    {
        var data = CollectionsUtil.GetDictionaryOrDefault(response, "data");
        var globalOptOut = ReadGlobalOptOut(data);
        if (globalOptOut == null)
        {
            return (Value: null, Error: "unable to parse opt_out inside global");
        }

        if (globalOptOut == OptedOut)
        {
            return (new OptInStatusResult(optIn: false), Error: null);
        }

        foreach (var app in CollectionsUtil.GetListOrDefault<object?>(data, "apps").OfType<JsonObject>())
        {
            var id = CollectionsUtil.GetString(app, "app_id", defaultValue: null);
            if (id == null)
            {
                return (Value: null, Error: "unable to parse  in apps");
            }

            if (id == appId)
            {
                var appOptOut = CollectionsUtil.GetNullableInt(app, "opt_out", defaultValue: null);
                return appOptOut != null
                    ? (new OptInStatusResult(appOptOut != OptedOut), Error: null)
                    : (Value: null, Error: $"unable to parse opt_out inside app_id : {appId}");
            }
        }

        return (Value: null, Error: $"Didn't find app_id : {appId} in the response.");
    }

    private static (OptInStatusV2Result? Value, string? Error) ReadOptInStatusV2(JsonObject response, string appId)
    {
        var data = CollectionsUtil.GetDictionaryOrDefault(response, "data");
        var globalOptOut = ReadGlobalOptOut(data);
        if (globalOptOut == null)
        {
            return (Value: null, Error: "unable to parse opt_out inside global");
        }

        if (globalOptOut == OptedOut)
        {
            return (new OptInStatusV2Result(optIn: false, category: null), Error: null);
        }

        var app = CollectionsUtil.GetDictionaryOrDefault(CollectionsUtil.GetDictionaryOrDefault(data, "apps"), appId);
        var appOptOut = CollectionsUtil.GetNullableInt(app, "opt_out", defaultValue: null);
        if (appOptOut == null)
        {
            return (Value: null, Error: "unable to parse appOptOut");
        }

        var categories = CollectionsUtil.GetDictionary(app, "categories", defaultValue: null);
        var categoryOptouts = categories == null ? null : new CategoryOptouts(
            CollectionsUtil.GetNullableInt(categories, "marketing", defaultValue: null),
            CollectionsUtil.GetNullableInt(categories, "vip", defaultValue: null));
        return (new OptInStatusV2Result(appOptOut != OptedOut, categoryOptouts), Error: null);
    }

    private static int? ReadGlobalOptOut(JsonObject data) =>
        CollectionsUtil.GetNullableInt(CollectionsUtil.GetDictionaryOrDefault(data, "global"), "opt_out", defaultValue: null);
}
