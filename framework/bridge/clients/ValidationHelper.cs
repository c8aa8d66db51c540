using Vrelworks.Framework.Core.Exceptions;

namespace Vrelworks.Framework.Services.Qdk;

public static class ValidationHelper
{
    /// <summary>Throws a <see cref="ValidationException"/> if the value is null, or if it is empty but must not be.</summary>
    public static void ValidateString(string? value, string fieldName, bool canBeEmpty)
    {
        if (value == null || (value.Length == 0 && !canBeEmpty))
        {
            throw new ValidationException(fieldName);
        }
    }

    /// <summary>
    /// Throws an error with the code <see cref="VXCoreErrors.SdkNotConfiguredProperlyToRun"/> if a dependency of <paramref name="owner"/>
    /// has not been set.
    /// </summary>
    internal static void ValidateIsSet(object? dependency, string dependencyName, Type owner)
    {
        if (dependency == null)
        {
            throw VXExceptionHelper.CreateException(VXCoreErrors.SdkNotConfiguredProperlyToRun, owner.Name, [dependencyName]);
        }
    }
}
