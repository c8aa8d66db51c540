using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Pallix;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk.Pallix;

/// <summary>The outcome of a request to the experiment service, in a form that can be stored.</summary>
public class PallixResult : SerializableBaseObject
{
    public bool IsSuccessful { get; set; }

    public int ErrorValue { get; set; }

    public PallixErrorInfo? ErrorInfo { get; set; }

    /// <summary>Writes the outcome of the request to the log.</summary>
    public void Dump()
    {
        var logger = Logger.Factory.Create(GetType());
        logger.Debug("======= Pallix Data Dump Begin ======");
        logger.Debug(this);
        logger.Debug("======= Pallix Data Dump End ========");
    }

    public override string ToString() => ToJson() ?? "";

    protected void SetOutcome<TError>(Result<TError> result)
        where TError : struct, Enum
    {
        IsSuccessful = result.IsSuccessful;
        ErrorInfo = PallixErrorInfo.FromQdkPallixErrorInfo(result.IsSuccessful ? null : result.ErrorInfo);
        ErrorValue = ErrorInfo?.Error ?? 0;
    }
}

/// <summary>The error of a failed request to the experiment service.</summary>
public class PallixErrorInfo : SerializableBaseObject
{
    /// <summary>The error code that is reported if the original error has no numeric code.</summary>
    private const int Unknown = -9999;

    public int Error { get; set; }

    public string? Message { get; set; }

    public PallixErrorInfo? InnerError { get; set; }

    /// <summary>The exception that caused the error. Not stored, because some types of exceptions cannot be deserialized.</summary>
    [JsonIgnore]
    public Exception? Exception { get; set; }

    public static PallixErrorInfo? FromQdkPallixErrorInfo(ErrorInfo? error) => error == null ? null : new PallixErrorInfo
    {
        Error = error.Error is int or Enum ? Convert.ToInt32(error.Error, null) : Unknown,
        Message = error.Message,
        InnerError = FromQdkPallixErrorInfo(error.InnerError),
        Exception = error.Exception,
    };

    public override string ToString() => ToJson() ?? "";
}

/// <summary>The variant of one experiment that was assigned to the player.</summary>
public class PallixAssignment : PallixResult
{
    public string? Experiment { get; set; }

    public string? Variant { get; set; }

    public Dictionary<string, string>? Variables { get; set; }

    /// <summary>Opaque data that must be sent back with each event about this variant.</summary>
    public string? Payload { get; set; }

    public static PallixAssignment FromQdkPallixAssignment(PallixAssignmentResult result)
    {
        var assignment = new PallixAssignment
        {
            Experiment = result.Experiment,
            Variant = result.Variant,
            Variables = result.Variables == null ? null : new(result.Variables),
            Payload = result.Payload,
        };
        assignment.SetOutcome(result);
        return assignment;
    }
}

/// <summary>The variants of all requested experiments.</summary>
public class PallixAssignments : PallixResult
{
    public Dictionary<string, PallixAssignment>? Assignments { get; set; }

    [return: NotNullIfNotNull(nameof(result))]
    public static PallixAssignments? FromQdkPallixAssignments(AssignmentsResult? result)
    {
        if (result == null)
        {
            return null;
        }

        var assignments = new PallixAssignments
        {
            Assignments = result.Assignments?.ToDictionary(
                static entry => entry.Key, static entry => PallixAssignment.FromQdkPallixAssignment(entry.Value)),
        };
        assignments.SetOutcome(result);
        return assignments;
    }
}
