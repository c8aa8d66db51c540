/*
 * Converts the JSON that the experiment service returns into typed results. ExtractPallixResponse
 * handles failures of a whole request, and hands other responses to ReadAssignments or
 * ReadLoggedEvents, which turn the data list into a dictionary keyed by experiment. Error codes
 * are matched to enum members by name: ToErrorCode builds the lookup for the whole request, and
 * ToErrorName goes the other way for errors found inside a response. Renaming an enum member
 * therefore changes which code it matches.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using JsonObject = System.Collections.Generic.Dictionary<string, object?>;

namespace Quenza.Qdk.Services.Pallix;

/// <content>Reads responses. An error code can refer to the whole request or to a single experiment.</content>
public partial class PallixService
{
    /// <summary>The errors, keyed by code. Long codes come first, because some codes are prefixes of longer ones.</summary>
    private static readonly Dictionary<string, object> ErrorsByCode = Enum.GetValues<PallixServiceError>()
        .OrderByDescending(static error => error.ToString().Length)
        .ToDictionary(static error => ToErrorCode(error.ToString()), static error => (object)error);

    /// <summary>Converts the name of an error to the service's spelling, for example "QidNotFound" to "QID_NOT_FOUND".</summary>
    private static string ToErrorCode(string name) =>
        string.Concat(name.Select(static (c, i) => i > 0 && char.IsAsciiLetterUpper(c) ? $"_{c}" : char.ToUpperInvariant(c).ToString()));

    /// <summary>
    /// Splits the code at underscores and capitalises the words, so "QID_NOT_FOUND" becomes
    /// "QidNotFound". Empty parts from doubled or outer underscores are dropped, so word[0] exists.
    /// </summary>
    private static string ToErrorName(string code) =>
        string.Concat(code.Split('_', StringSplitOptions.RemoveEmptyEntries).Select(static word =>
            char.ToUpperInvariant(word[0]) + word[1..].ToLowerInvariant()));

    private static ErrorInfo<TError> GetError<TError>(string code, string? message, TError unknownValue)
        where TError : struct, Enum
    {
        var errorName = ToErrorName(code);
        // The name is checked first because Enum.Parse throws on an unknown name and accepts
        // numeric text: "5" would parse, but is not a defined name. An unknown code yields
        // unknownValue, with the code kept in the exception.
        if (!Enum.IsDefined(typeof(TError), errorName))
        {
            var exception = new ArgumentException($"'{code}' is not a {typeof(TError).Name}.");
            return new ErrorInfo<TError>(unknownValue, "Exception parsing error code.", exception: exception);
        }

        return new ErrorInfo<TError>(Enum.Parse<TError>(errorName), message);
    }

    private static ErrorInfo<TError> GetError<TError>(JsonObject error, TError unknownValue)
        where TError : struct, Enum
    {
        var message = CollectionsUtil.GetStringOrThrow(error, "message");
        return GetError(CollectionsUtil.GetStringOrThrow(error, "code"), message, unknownValue);
    }

    /// <summary>
    /// A response that arrived can still contain an error object, so it is checked before
    /// successResult runs. That path and failures found by ServiceUtils both end in errorResult.
    /// </summary>
    private static T ExtractPallixResponse<T>(
        ServiceClientResult<JsonObject> content, Func<JsonObject, T> successResult, Func<ErrorInfo<PallixServiceError>, T> errorResult) =>
        ServiceUtils.ExtractResponse(
            content,
            ErrorsByCode,
            PallixServiceError.Unknown,
            PallixServiceError.ImplementationError,
            response => CollectionsUtil.GetDictionary(response, "error", defaultValue: null) is { } error
                ? errorResult(GetError(error, PallixServiceError.Unknown))
                : successResult(response),
            errorResult);

    private static AssignmentsResult ReadAssignments(JsonObject response)
    {
        var assignmentsByExperiment = new Dictionary<string, PallixAssignmentResult>();
        // OfType skips null entries and entries that are not objects.
        foreach (var entry in CollectionsUtil.GetListOrThrow<object?>(response, "data").OfType<JsonObject>())
        {
            var experiment = CollectionsUtil.GetStringOrThrow(entry, "experiment");
            var assignment = ReadAssignment(entry, experiment);

            // Callers may ignore the errors of single experiments.
            assignment.PreventUncheckedError();
            assignmentsByExperiment[experiment] = assignment;
        }

        return new AssignmentsResult(assignmentsByExperiment);
    }

    private static PallixAssignmentResult ReadAssignment(JsonObject entry, string experiment)
    {
        var error = CollectionsUtil.GetDictionary(entry, "error", defaultValue: null);
        if (error != null)
        {
            // The error result is not given the experiment name. Callers identify it by the
            // dictionary key.
            return new PallixAssignmentResult(GetError(error, AssignmentError.Unknown));
        }

        // The payload is optional here, but PallixEvent requires one to record an event for this
        // variant.
        return new PallixAssignmentResult(
            experiment,
            CollectionsUtil.GetStringOrThrow(entry, "variant"),
            ReadVariables(CollectionsUtil.GetDictionaryOrDefault(entry, "variables")),
            CollectionsUtil.GetString(entry, "eventPayload", defaultValue: null));
    }

    private static Dictionary<string, string> ReadVariables(JsonObject variables)
    {
        var valuesByName = new Dictionary<string, string>();
        foreach (var name in variables.Keys)
        {
            var value = CollectionsUtil.GetString(variables, name, defaultValue: null);
            // Names with a null value are left out, so a lookup must allow for a missing name.
            if (value != null)
            {
                valuesByName[name] = value;
            }
        }

        return valuesByName;
    }

    private static LogEventsResult ReadLoggedEvents(JsonObject response)
    {
        var resultsByExperiment = new Dictionary<string, Result<LogEventError>>();
        foreach (var entry in CollectionsUtil.GetListOrThrow<object?>(response, "data").OfType<JsonObject>())
        {
            var experiment = CollectionsUtil.GetStringOrThrow(entry, "experiment");
            // The error of a logged event is a bare code string, not an object as in an
            // assignment, so there is no message to pass on.
            resultsByExperiment[experiment] = CollectionsUtil.GetBoolOrThrow(entry, "success")
                ? Result<LogEventError>.Success()
                : Result<LogEventError>.Error(GetError(
                    CollectionsUtil.GetStringOrThrow(entry, "error"), message: null, LogEventError.Unknown));
        }

        return new LogEventsResult(resultsByExperiment);
    }
}
