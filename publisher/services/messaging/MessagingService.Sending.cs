using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using JsonObject = System.Collections.Generic.Dictionary<string, object?>;

namespace Quenza.Qdk.Services.Messaging;

/// <content>Operations that send messages to one or several players.</content>
public partial class MessagingService
{
    public override Task<Result<SendPushNotificationError>> SendPushNotification(Pid recipient, PushNotificationParameters? parameters) =>
        SendCommon<SendPushNotificationError>(PushNotificationChannel, recipient, parameters);

    public override Task<Result<Result<SendPushNotificationError>[], SendBatchPushNotificationError>> SendBatchPushNotification(
        IReadOnlyList<Pid>? recipients, PushNotificationParameters? parameters) =>
        SendSameMessageToAll<SendPushNotificationError, SendBatchPushNotificationError>(PushNotificationChannel, recipients, parameters);

    public override Task<Result<Result<SendPushNotificationError>[], SendBatchPushNotificationError>> SendBatchPushNotification(
        IReadOnlyDictionary<Pid, PushNotificationParameters>? batchParameters) =>
        SendDifferentMessages<PushNotificationParameters, SendPushNotificationError, SendBatchPushNotificationError>(
            PushNotificationChannel, batchParameters);

    public override Task<Result<SendEmailError>> SendEmail(Pid recipient, BasicNotificationParameters? parameters) =>
        SendCommon<SendEmailError>(EmailChannel, recipient, parameters);

    public override Task<Result<Result<SendEmailError>[], SendBatchEmailError>> SendBatchEmail(
        IReadOnlyList<Pid>? recipients, BasicNotificationParameters? parameters) =>
        SendSameMessageToAll<SendEmailError, SendBatchEmailError>(EmailChannel, recipients, parameters);

    public override Task<Result<Result<SendEmailError>[], SendBatchEmailError>> SendBatchEmail(
        IReadOnlyDictionary<Pid, BasicNotificationParameters>? batchParameters) =>
        SendDifferentMessages<BasicNotificationParameters, SendEmailError, SendBatchEmailError>(EmailChannel, batchParameters);

    public override Task<Result<SendA2UError>> SendA2U(Pid recipient, BasicNotificationParameters? parameters) =>
        SendCommon<SendA2UError>(AppToUserChannel, recipient, parameters);

    public override Task<Result<Result<SendA2UError>[], SendBatchA2UError>> SendBatchA2U(
        IReadOnlyList<Pid>? recipients, BasicNotificationParameters? parameters) =>
        SendSameMessageToAll<SendA2UError, SendBatchA2UError>(AppToUserChannel, recipients, parameters);

    public override Task<Result<Result<SendA2UError>[], SendBatchA2UError>> SendBatchA2U(
        IReadOnlyDictionary<Pid, BasicNotificationParameters>? batchParameters) =>
        SendDifferentMessages<BasicNotificationParameters, SendA2UError, SendBatchA2UError>(AppToUserChannel, batchParameters);

    private static IEnumerable<object?> CreateOneToManyBatchRequestList(
        IReadOnlyList<Pid> recipients, BasicNotificationParameters parameters) =>
        recipients.Select(recipient => parameters.ToDictionary(recipient));

    private static IEnumerable<object?> CreateManyToManyBatchRequestList<TParameters>(
        IReadOnlyDictionary<Pid, TParameters> batchParameters)
        where TParameters : BasicNotificationParameters =>
        batchParameters.Select(static entry => entry.Value.ToDictionary(entry.Key));

    private static Result<TError> ReadSendResult<TError>(JsonObject entry)
        where TError : struct, Enum
    {
        var isSuccessful = CollectionsUtil.GetIntOrThrow(entry, "status_code") == 0;
        return isSuccessful
            ? Result<TError>.Success()
            : Result<TError>.Error(ServiceUtils.GetErrorInfo(entry, ToError<TError>(Unknown)));
    }

    private Task<Result<TError>> SendCommon<TError>(string channel, Pid recipient, BasicNotificationParameters? parameters)
        where TError : struct, Enum
    {
        var checks = CombineChecks(CheckAuthentication(), Preconditions.NotNull(parameters, "parameters"));
        if (!checks)
        {
            return CreatePreconditionError<TError>(checks.ErrorMessage);
        }

        return SendCommand<TError>(WebMethod.Post, $"channel/{channel}/id/{recipient}/send", parameters!.ToDictionary());
    }

    private Task<Result<Result<TError>[], TBatchError>> SendSameMessageToAll<TError, TBatchError>(
        string channel, IReadOnlyList<Pid>? recipients, BasicNotificationParameters? parameters)
        where TError : struct, Enum
        where TBatchError : struct, Enum
    {
        var checks = CombineChecks(
            CheckAuthentication(), Preconditions.NotNull(recipients, "recipients"), Preconditions.NotNull(parameters, "parameters"));
        if (!checks)
        {
            return CreatePreconditionError<Result<TError>[], TBatchError>(checks.ErrorMessage);
        }

        return SendBatchCommon<TError, TBatchError>(channel, CreateOneToManyBatchRequestList(recipients!, parameters!));
    }

    private Task<Result<Result<TError>[], TBatchError>> SendDifferentMessages<TParameters, TError, TBatchError>(
        string channel, IReadOnlyDictionary<Pid, TParameters>? batchParameters)
        where TParameters : BasicNotificationParameters
        where TError : struct, Enum
        where TBatchError : struct, Enum
    {
        var checks = CombineChecks(CheckAuthentication(), Preconditions.NotNull(batchParameters, "batchParameters"));
        if (!checks)
        {
            return CreatePreconditionError<Result<TError>[], TBatchError>(checks.ErrorMessage);
        }

        return SendBatchCommon<TError, TBatchError>(channel, CreateManyToManyBatchRequestList(batchParameters!));
    }

    /// <summary>Sends several messages in one request. If any message cannot be converted to JSON, none is sent.</summary>
    private Task<Result<Result<TError>[], TBatchError>> SendBatchCommon<TError, TBatchError>(
        string channel, IEnumerable<object?> requestList)
        where TError : struct, Enum
        where TBatchError : struct, Enum
    {
        string requestJson;
        try
        {
            requestJson = Json.Serialize(requestList);
        }
        catch (Exception e)
        {
            return Task.FromResult(Result<Result<TError>[], TBatchError>.Error(
                ToError<TBatchError>(InternalError), "Request param serialization error", exception: e));
        }

        var response = _serviceClient!
            .RequestJsonWithString($"messaging/v1/app/{AppId}/channel/{channel}/batchsend", WebMethod.Post, requestJson)
            .CallbackDisposeRequestOnSuccess();
        return ServiceUtils.ExtractResponse(
            response,
            ToError<TBatchError>(InternalError),
            ToError<TBatchError>(InternalError),
            static json => CollectionsUtil.GetListOrThrow<object?>(json, "data")
                .Select(static entry => ReadSendResult<TError>((JsonObject)entry!)).ToArray());
    }
}
