using Vrelworks.Framework.Core.Exceptions;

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

    /// <summary>Throws error 60400005 when somebody has not been given what he needs.</summary>
    internal static void ValidateIsSet(object? value, string name, Type owner)
    {
        if (value == null)
        {
            throw VXExceptionHelper.CreateException(VXCoreErrors.SdkNotConfiguredProperlyToRun, owner.Name, [name]);
        }
    }
}
