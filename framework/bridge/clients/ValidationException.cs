namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Thrown when a mandatory value is missing.</summary>
public class ValidationException(string fieldName, string? message = null, Exception? innerException = null)
    : Exception(message ?? $"{fieldName} value is mandatory. But non-provided.", innerException)
{
    public string FieldName => fieldName;
}
