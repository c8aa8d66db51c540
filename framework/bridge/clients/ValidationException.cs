namespace Vrelworks.Framework.Services.Qdk;

/// <summary>A value is missing without which a record makes no sense.</summary>
public class ValidationException(string fieldName, string? message = null, Exception? innerException = null)
    : Exception(message ?? $"{fieldName} value is mandatory. But non-provided.", innerException)
{
    public string FieldName => fieldName;
}
