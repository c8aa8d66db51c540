using System.Globalization;
using System.Text;

namespace Quenza.Core.ErrorHandling;

/// <summary>Runs several checks and collects the messages of all failed checks in one string of limited length.</summary>
/// <remarks>Keep this struct in a local variable. Do not copy it, because copies share only a part of their state.</remarks>
public partial struct MultiPreconditions
{
    private const int MaxErrorMessageLength = 8192;
    private const uint MaxMessageCount = 16;
    private const string Ellipsis = "...";

    private uint _failureCount;
    private StringBuilder? _errorMessage;
    private int _lengthWithoutOmittedCount;

    public readonly bool IsSuccessful => _failureCount == 0;

    /// <summary>The messages of all failed checks, or an empty string.</summary>
    public readonly string ErrorMessage => _errorMessage?.ToString() ?? "";

    public readonly PreconditionsResult AsPreconditionsResult() => new(_errorMessage?.ToString());

    /// <summary>Adds the error message of a failed check to <see cref="ErrorMessage"/>. Returns the given result.</summary>
    public PreconditionsResult CheckForFailure(PreconditionsResult result)
    {
        if (result.ErrorMessage == null)
        {
            return result;
        }

        _failureCount++;
        if (_failureCount <= MaxMessageCount)
        {
            AppendMessage(result.ErrorMessage);
        }
        else
        {
            UpdateOmittedMessageCount();
        }

        return result;
    }

    private void AppendMessage(string message)
    {
        if (_errorMessage == null)
        {
            _errorMessage = new StringBuilder();
        }
        else
        {
            _errorMessage.Append(";\n");
        }

        if (message.Length > MaxErrorMessageLength)
        {
            _errorMessage.Append(message, 0, MaxErrorMessageLength - Ellipsis.Length).Append(Ellipsis);
        }
        else
        {
            _errorMessage.Append(message);
        }

        _lengthWithoutOmittedCount = _errorMessage.Length;
    }

    private readonly void UpdateOmittedMessageCount()
    {
        _errorMessage!.Length = _lengthWithoutOmittedCount;
        _errorMessage.Append(CultureInfo.InvariantCulture, $"\n{_failureCount - MaxMessageCount} additional error messages not included");
    }
}
