/*
 * Turns the outcome of a compliance request into a Result that holds either a parsed value or a
 * ComplianceErrorData. ParseComplianceResponse deals with cancelled and faulted tasks, then
 * ReadResult has ReadContent split the JSON object into status, data and error, and passes the
 * data to the caller's parser. ComplianceService uses CreatePreconditionError instead when its
 * authentication check fails, so no request exists at that point. Errors sent by the service keep
 * the contents they were parsed with, while failures found on the client carry one of the two
 * client-side codes.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Dodarido.Dedididaza.Impl;

/// <summary>Reads responses from the compliance service.</summary>
public static class ComplianceServiceUtils
{
    /// <summary>The error code if a request failed or its response could not be read.</summary>
    public const int ClientSideErrorCodeUnknown = 4999;

    /// <summary>The error code if no request was sent because a precondition was not met.</summary>
    public const int ClientSideErrorCodePreconditions = 4998;

    public static readonly IReadOnlyDictionary<string, ComplianceServiceErrorCategory> ErrorCategories =
        new Dictionary<string, ComplianceServiceErrorCategory>
        {
            ["Compliance.Player.Deleted"] = ComplianceServiceErrorCategory.PlayerDeleted,
        };

    /// <summary>Reads the result of a request.</summary>
    /// <remarks>
    /// A malformed response either results in an error, or makes the task fail with a <see cref="ParseException"/>.
    /// </remarks>
    public static Task<Result<T, ComplianceErrorData>> ParseComplianceResponse<T>(
        Task<ServiceClientResult<string>> task, Func<JsonReader, T?> parseData) =>
        task.Callback((Task<ServiceClientResult<string>> endedTask) =>
        {
            // Reading Result on a cancelled or faulted task would throw an AggregateException,
            // which the catch below would reduce to its type name. Checking both states first
            // keeps a specific message and, for a fault, the exception itself.
            if (endedTask.IsCanceled)
            {
                return CreateError<T>("Task was canceled.");
            }

            if (endedTask.IsFaulted)
            {
                return CreateError<T>("Task was faulted.", endedTask.Exception);
            }

            try
            {
                return ReadResult(endedTask.Result, parseData);
            }
            catch (Exception e) when (e is not ParseException)
            {
                // The exception message is omitted, because it may quote the response.
                return CreateError<T>($"The response cannot be read: {e.GetType().Name}");
            }
        });

    internal static Result<T, ComplianceErrorData> CreatePreconditionError<T>(PreconditionsResult failedChecks) =>
        Result<T, ComplianceErrorData>.Error(new ComplianceErrorData(
            ClientSideErrorCodePreconditions,
            ComplianceServiceErrorCategory.Precondition,
            "PreconditionFailure",
            failedChecks.ErrorMessage));

    internal static Result<T, ComplianceErrorData> CreateError<T>(string? message, Exception? exception = null)
    {
        var error = new ComplianceErrorData(ClientSideErrorCodeUnknown, ComplianceServiceErrorCategory.Unknown, message, details: null);
        return Result<T, ComplianceErrorData>.Error(error, exception: exception);
    }

    private static Result<T, ComplianceErrorData> ReadResult<T>(ServiceClientResult<string> result, Func<JsonReader, T?> parseData)
    {
        var text = result.Response?.Text;
        if (string.IsNullOrEmpty(text))
        {
            return CreateError<T>(result.PeekSuccessful ? "The response is empty." : result.ErrorInfo?.Message);
        }

        var content = ReadContent(new JsonReader(text));

        // Status 0 means success.
        if (content.Status == 0 && content.Data != null)
        {
            // A parser signals unusable data by returning null. For example, status 0 with an
            // empty PIN makes ReadPin return null, and the method falls through to the 4999 error
            // at its end.
            var value = parseData(content.Data);
            if (value != null)
            {
                return Result<T, ComplianceErrorData>.Success(value);
            }
        }
        else if (content.Status != 0 && content.Error != null)
        {
            // A missing status also leads here if error data is present, because a null status is
            // not equal to 0.
            var error = ComplianceErrorData.Parse(content.Error);
            if (error != null)
            {
                return Result<T, ComplianceErrorData>.Error(error);
            }
        }

        return CreateError<T>(result.PeekSuccessful ? "The response is incomplete." : result.ErrorInfo?.Message);
    }

    private static ResponseContent ReadContent(JsonReader reader)
    {
        if (!reader.ReadObjectStart())
        {
            // All members are null in the default value, so ReadResult ends in its client-side
            // error.
            return default;
        }

        int? status = null;
        JsonReader? data = null;
        JsonReader? error = null;

        while (reader.ReadKey()?.ToString() is { } key)
        {
            switch (key)
            {
                case "status_code":
                    status = reader.ReadInt();
                    break;
                case "data":
                    // The value is read later, because its type depends on the status.
                    data = new JsonReader(reader);
                    // The copy stays at the value while this reader moves past it. Without the
                    // skip, the next ReadKey would start inside the value. Because both payloads
                    // are set aside, status_code may come before or after them.
                    reader.IgnoreObject();
                    break;
                case "error_data":
                    error = new JsonReader(reader);
                    reader.IgnoreObject();
                    break;
                default:
                    // ReadObject also consumes the unknown value, which the loop needs to reach
                    // the next key, so it must stay even if the logging goes.
                    Log<ComplianceServiceBase>.Info(
                        "Unknown key '{0}' in parsing ParseComplianceResponse with value '{1}'",
                        key,
                        BodyMasker.MaskMember(key, reader.ReadObject()));
                    break;
            }
        }

        return new ResponseContent(status, data, error);
    }

    /// <summary>The members of a response, with readers positioned at their values.</summary>
    private readonly record struct ResponseContent(int? Status, JsonReader? Data, JsonReader? Error);
}
