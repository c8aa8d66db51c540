using System.Globalization;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Answer = Quenza.Qdk.Services.Common.ServiceClientResult<System.Collections.Generic.Dictionary<string, object?>>;
using Tree = System.Collections.Generic.Dictionary<string, object?>;

namespace Quenza.Qdk.Services.Messaging;

/// <content>Reads responses about consent to marketing e-mail. Error messages name the value that is missing.</content>
public static partial class MessagingUtil
{
    public static Task<Result<ShowOptInConsentResult, ShowOptInConsentError>> ParseShouldShowConsentPrompt(Task<Answer> task) =>
        ReadInWords(task, ShowOptInConsentError.Unknown, ShowOptInConsentError.InternalError, ReadConsentPrompt);

    /// <summary>Reads whether a player wants marketing e-mail for an application.</summary>
    /// <remarks>A general refusal applies to all applications. Otherwise, the first entry of the application is used.</remarks>
    public static Task<Result<OptInStatusResult, OptInStatusError>> ParseOptOutResponse(Task<Answer> task, string appId) =>
        ParseDataResponse(task, appId, OptInStatusError.Unknown, OptInStatusError.InternalError);

    /// <inheritdoc cref="ParseOptOutResponse"/>
    public static Task<Result<OptInStatusV2Result, OptInStatusError>> ParseOptOutV2Response(Task<Answer> task, string appId) =>
        ParseDataResponseV2(task, appId, OptInStatusError.Unknown, OptInStatusError.InternalError);

    public static Task<Result<OptInStatusResult, TError>> ParseDataResponse<TError>(
        Task<Answer> task, string appId, TError unknownError, TError internalError) =>
        ReadInWords(task, unknownError, internalError, answer => ReadOptOut(answer, appId));

    public static Task<Result<OptInStatusV2Result, TError>> ParseDataResponseV2<TError>(
        Task<Answer> task, string appId, TError unknownError, TError internalError) =>
        ReadInWords(task, unknownError, internalError, answer => ReadOptOutV2(answer, appId));

    private static Task<Result<TValue, TError>> ReadInWords<TValue, TError>(
        Task<Answer> task, TError unknownError, TError internalError, Func<Tree, (TValue? Value, string? Error)> read) =>
        ServiceUtils.CheckIfResponseSuccessful(task, unknownError, internalError).CallbackOrForwardErrors(ended =>
        {
            var check = ended.Result;
            var (value, error) = check.IsSuccessful ? read(task.Result.ResponseValue!) : (default, check.ErrorInfo?.Message ?? "");
            return error == null ? Result<TValue, TError>.Success(value!) : Result<TValue, TError>.Error(internalError, error);
        });

    private static (ShowOptInConsentResult? Value, string? Error) ReadConsentPrompt(Tree answer)
    {
        var data = CollectionsUtil.GetDictionaryOrDefault(answer, "data");
        if (CollectionsUtil.GetNullableBool(data, "ask_consent", null) is not { } ask)
        {
            return (null, "unable to get ask_consent");
        }

        return CollectionsUtil.GetString(data, "reason", null) is { } reason
            ? (new ShowOptInConsentResult(ask, reason, CollectionsUtil.GetBool(data, "ask_double_consent", false)), null)
            : (null, "unable to get reason");
    }

    private static (OptInStatusResult? Value, string? Error) ReadOptOut(Tree answer, string appId)
    {
        var data = CollectionsUtil.GetDictionaryOrDefault(answer, "data");
        if (ReadGlobal(data) is not { } global)
        {
            return (null, "unable to parse opt_out inside global");
        }

        if (global == 1)
        {
            return (new OptInStatusResult(false), null);
        }

        foreach (var app in CollectionsUtil.GetListOrDefault<object?>(data, "apps").OfType<Tree>())
        {
            if (CollectionsUtil.GetString(app, "app_id", null) is not { } id)
            {
                return (null, string.Format(CultureInfo.InvariantCulture, "unable to parse {0} in apps", ""));
            }

            if (id == appId)
            {
                return CollectionsUtil.GetNullableInt(app, "opt_out", null) is { } optOut
                    ? (new OptInStatusResult(optOut != 1), null)
                    : (null, $"unable to parse opt_out inside app_id : {appId}");
            }
        }

        return (null, $"Didn't find app_id : {appId} in the response.");
    }

    private static (OptInStatusV2Result? Value, string? Error) ReadOptOutV2(Tree answer, string appId)
    {
        var data = CollectionsUtil.GetDictionaryOrDefault(answer, "data");
        if (ReadGlobal(data) is not { } global)
        {
            return (null, "unable to parse opt_out inside global");
        }

        if (global == 1)
        {
            return (new OptInStatusV2Result(false, null), null);
        }

        var app = CollectionsUtil.GetDictionaryOrDefault(CollectionsUtil.GetDictionaryOrDefault(data, "apps"), appId);
        if (CollectionsUtil.GetNullableInt(app, "opt_out", null) is not { } optOut)
        {
            return (null, "unable to parse appOptOut");
        }

        var categories = CollectionsUtil.GetDictionary(app, "categories", null);
        return (new OptInStatusV2Result(optOut != 1, categories == null ? null : new CategoryOptouts(
            CollectionsUtil.GetNullableInt(categories, "marketing", null), CollectionsUtil.GetNullableInt(categories, "vip", null))), null);
    }

    private static int? ReadGlobal(Tree data) =>
        CollectionsUtil.GetNullableInt(CollectionsUtil.GetDictionaryOrDefault(data, "global"), "opt_out", null);
}
