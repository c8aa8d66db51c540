namespace Vrelworks.Framework.Services.Qdk;

public static class ValidationHelper
{
    /// <summary>Throws a <see cref="ValidationException"/> when the value is missing.</summary>
    public static void ValidateString(string? value, string fieldName, bool canBeEmpty)
    {
        if (value == null || (value.Length == 0 && !canBeEmpty))
        {
            throw new ValidationException(fieldName);
        }
    }
}
