namespace Vrelworks.Framework.Services.CrashReporter;

public class CrashReporterServiceException(string message) : Exception(message);

public class CrashReporterAdapterOptionsValidationException(string optionName, string? message = null) : CrashReporterServiceException(
    message ?? $"'{optionName}' option is mandatory for CrashReporter library. Please check the initialization parameters.")
{
    public string OptionName => optionName;
}

public class CrashReporterInvalidArgumentException(string argumentName, string? message = null)
    : CrashReporterServiceException(message ?? $"'{argumentName}' is NOT a valid argument.")
{
    public string ArgumentName => argumentName;
}
