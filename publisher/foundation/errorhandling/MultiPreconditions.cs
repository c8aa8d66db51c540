using System.Globalization;
using System.Text;

namespace Quenza.Core.ErrorHandling;

/// <summary>Runs several checks in a row and gathers what failed into one bounded text. Keep it in a local variable.</summary>
public partial struct MultiPreconditions
{
    private const int MaxErrorMessageLength = 8192;
    private const uint MaxNumberMessages = 16;

    private uint _failCount;
    private StringBuilder? _errorMessage;
    private int _errorMessageLength;

    public readonly bool IsSuccessful => _failCount == 0;

    /// <summary>All failures, or the empty text.</summary>
    public readonly string ErrorMessage => _errorMessage?.ToString() ?? "";

    public readonly PreconditionsResult AsPreconditionsResult() => new(_errorMessage?.ToString());

    /// <summary>Remembers the result when it is a failure, and returns it.</summary>
    public PreconditionsResult CheckForFailure(PreconditionsResult result)
    {
        if (result.ErrorMessage is { } message)
        {
            _failCount++;
            if (_failCount <= MaxNumberMessages)
            {
                Add(message);
            }
            else
            {
                CountTheRest();
            }
        }

        return result;
    }

    private void Add(string message)
    {
        _errorMessage = _errorMessage?.Append(";\n") ?? new StringBuilder();
        if (message.Length > MaxErrorMessageLength)
        {
            _errorMessage.Append(message, 0, MaxErrorMessageLength - 3).Append("...");
        }
        else
        {
            _errorMessage.Append(message);
        }

        _errorMessageLength = _errorMessage.Length;
    }

    private readonly void CountTheRest()
    {
        _errorMessage!.Length = _errorMessageLength;
        _errorMessage.Append(CultureInfo.InvariantCulture, $"\n{_failCount - MaxNumberMessages} additional error messages not included");
    }
}
