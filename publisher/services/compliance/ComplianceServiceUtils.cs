using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Dodarido.Dedididaza.Impl;

/// <summary>Reads the envelope in which the compliance service answers.</summary>
public static class ComplianceServiceUtils
{
    /// <summary>The request did not end as it should.</summary>
    public const int ClientSideErrorCodeUnknown = 4999;

    /// <summary>Nothing was sent.</summary>
    public const int ClientSideErrorCodePreconditions = 4998;

    public static readonly IReadOnlyDictionary<string, ComplianceServiceErrorCategory> ErrorCategories =
        new Dictionary<string, ComplianceServiceErrorCategory>
        {
            ["Compliance.Player.Deleted"] = ComplianceServiceErrorCategory.PlayerDeleted,
        };

    /// <summary>The result of an answer. One that is malformed faults the task with a <see cref="ParseException"/>.</summary>
    public static Task<Result<T, ComplianceErrorData>> ParseComplianceResponse<T>(
        Task<ServiceClientResult<string>> task, Func<JsonReader, T> parseData) =>
        task.Callback((Task<ServiceClientResult<string>> ended) =>
        {
            if (ended.IsCanceled)
            {
                return Failed<T>("Task was canceled.");
            }

            if (ended.IsFaulted)
            {
                return Failed<T>("Task was faulted.", ended.Exception);
            }

            try
            {
                return Read(ended.Result, parseData);
            }
            catch (Exception e) when (e is not ParseException)
            {
                // Its text may quote the answer.
                return Failed<T>($"The answer cannot be read: {e.GetType().Name}");
            }
        });

    internal static Result<T, ComplianceErrorData> Refuse<T>(PreconditionsResult given) => Result<T, ComplianceErrorData>.Error(
        new ComplianceErrorData(
            ClientSideErrorCodePreconditions, ComplianceServiceErrorCategory.Precondition, "PreconditionFailure", given.ErrorMessage));

    private static Result<T, ComplianceErrorData> Failed<T>(string? message, Exception? exception = null) =>
        Result<T, ComplianceErrorData>.Error(
            new ComplianceErrorData(ClientSideErrorCodeUnknown, ComplianceServiceErrorCategory.Unknown, message, null), null, null, exception);

    private static Result<T, ComplianceErrorData> Read<T>(ServiceClientResult<string> answer, Func<JsonReader, T> parseData)
    {
        // Without a connection there is nothing to read.
        if (string.IsNullOrEmpty(answer.Response?.Text))
        {
            return Failed<T>(answer.PeekSuccessful ? "The answer is empty." : answer.ErrorInfo?.Message);
        }

        var (status, data, error) = ReadEnvelope(new JsonReader(answer.Response.Text));
        if (status == 0 && data != null && parseData(data) is { } value)
        {
            return Result<T, ComplianceErrorData>.Success(value);
        }

        return status != 0 && error != null && ComplianceErrorData.Parse(error) is { } reason
            ? Result<T, ComplianceErrorData>.Error(reason)
            : Failed<T>(answer.PeekSuccessful ? "The answer is incomplete." : answer.ErrorInfo?.Message);
    }

    private static (int? Status, JsonReader? Data, JsonReader? Error) ReadEnvelope(JsonReader reader)
    {
        var (status, data, error) = ((int?)null, (JsonReader?)null, (JsonReader?)null);
        if (!reader.ReadObjectStart())
        {
            return default;
        }

        while (reader.ReadKey()?.ToString() is { } key)
        {
            switch (key)
            {
                case "status_code":
                    status = reader.ReadInt();
                    break;
                case "data":
                    data = new JsonReader(reader);
                    reader.IgnoreObject();
                    break;
                case "error_data":
                    error = new JsonReader(reader);
                    reader.IgnoreObject();
                    break;
                default:
                    Log<ComplianceServiceBase>.Info(
                        "Unknown key '{0}' in parsing ParseComplianceResponse with value '{1}'", key, LoggedBody.MaskMember(key, reader.ReadObject()));
                    break;
            }
        }

        return (status, data, error);
    }
}
