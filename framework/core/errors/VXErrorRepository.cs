using System.Globalization;
using Nexo;

namespace Vrelworks.Framework.Core.Exceptions;

/// <summary>Stores the message formats of all error codes. Each code can be registered only once.</summary>
public static class VXErrorRepository
{
    private const string RegistrationErrorPrefix = "Cannot register error to repository. Reason: ";
    private static readonly Dictionary<int, string> ErrorMessages = [];
    private static bool _flagStarted;

    static VXErrorRepository() => StaticState.OnReset(static () =>
    {
        ErrorMessages.Clear();
        _flagStarted = false;
    });

    /// <summary>Deletes all registered error messages, then registers the framework's own. Only the first call has an effect.</summary>
    public static void Start()
    {
        if (!_flagStarted)
        {
            Reset();
            _flagStarted = true;
        }
    }

    public static bool IsStarted() => _flagStarted;

    public static void Reset()
    {
        ErrorMessages.Clear();
        RegisterError(VXCoreErrors.ErrorMessageMap);
    }

    public static void RegisterError(Dictionary<int, string>? errorMap)
    {
        if (errorMap is not { Count: > 0 })
        {
            throw CreateRegistrationException("Invalid parameters...");
        }

        foreach (var (code, message) in errorMap)
        {
            RegisterError(code, message);
        }
    }

    public static void RegisterError(int errorCode, string? errorMessage)
    {
        if (errorCode < 1 || string.IsNullOrEmpty(errorMessage))
        {
            throw CreateRegistrationException("Invalid parameters...");
        }

        var isReserved = errorCode == VXCoreErrors.ErrorRepositoryCannotRegister;
        if (isReserved || !ErrorMessages.TryAdd(errorCode, errorMessage))
        {
            throw CreateRegistrationException("Error code already registered...");
        }
    }

    /// <summary>Returns the registered message format, or null if the code is unknown.</summary>
    public static string? GetErrorMessage(int errorCode)
    {
        Start();
        return ErrorMessages.GetValueOrDefault(errorCode);
    }

    /// <summary>Returns the registered message with its placeholders filled in, or null if the code is unknown.</summary>
    public static string? GetErrorMessage(int errorCode, object?[]? args)
    {
        var format = GetErrorMessage(errorCode);
        return format != null && args is { Length: > 0 } ? string.Format(CultureInfo.InvariantCulture, format, args) : format;
    }

    public static string? FormatErrorMessage(int errorCode, object?[]? args) => GetErrorMessage(errorCode, args);

    private static VXException CreateRegistrationException(string reason) =>
        VXExceptionHelper.CreateException(VXCoreErrors.ErrorRepositoryCannotRegister, RegistrationErrorPrefix + reason);
}
