/*
 * Checks the lookup of types, methods and properties by name, and the splitting of an enum value
 * into its flags. The lookups target the nested OptionalModule through its name as a string, and
 * report success as a bool with the result in an out parameter.
 */
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Foundation;

public class ReflectionTests
{
    /// <summary>
    /// Reflection separates a nested type from its outer type with a plus sign. The compiler does
    /// not check this string, so it must be changed together with the namespace or either class
    /// name.
    /// </summary>
    private const string TypeName = "Publisher.Tests.Foundation.ReflectionTests+OptionalModule";

    [Flags]
    private enum Flags
    {
        None = 0,
        A = 1,
        B = 2,
        C = 4,
        /// <summary>
        /// A union has more than one bit: A is 1 and C is 4, so this is 5.
        /// </summary>
        AC = A | C,
    }

    [Fact]
    public void AnOptionalTypeIsCreatedByNameIfTheArgumentsMatch()
    {
        // The values after the out parameter are passed to the constructor.
        Assert.True(ReflectionHelper.TryResolve<OptionalModule>(TypeName, out var instance, 5));
        Assert.Equal(5, instance.Size);

        // The constructor needs an argument, and the type is not a string.
        Assert.False(ReflectionHelper.TryResolve<OptionalModule>(TypeName, out _));
        Assert.False(ReflectionHelper.TryResolve<string>(TypeName, out _, 5));
    }

    [Theory]
    [InlineData("Missing.Type")]
    [InlineData("")]
    public void AMissingTypeIsNotFound(string typeName) => Assert.False(ReflectionHelper.TryResolveType(typeName, out _));

    [Fact]
    public void AStaticMethodIsFoundByName()
    {
        Assert.True(ReflectionHelper.TryResolveStaticMethod(TypeName, "Twice", out var method));
        // A static method has no target object, so null is passed for it.
        Assert.Equal(6, method.Invoke(obj: null, [3]));
    }

    /// <summary>A property that exists but has another type returns the default value.</summary>
    [Fact]
    public void AStaticPropertyIsReadByName()
    {
        Assert.True(ReflectionHelper.TryGetProperty<string>(TypeName, "Folder", out var folder));
        Assert.Equal("here", folder);

        // The return value only tells that the property exists. A caller cannot see from it that
        // the type was wrong and that 0 is just the default.
        Assert.True(ReflectionHelper.TryGetProperty<int>(TypeName, "Folder", out var number));
        Assert.Equal(0, number);

        Assert.False(ReflectionHelper.TryGetProperty<int>(TypeName, "Missing", out _));
    }

    /// <summary>
    /// The input is AC, so B never appears. The values come in ascending order, with zero first and
    /// the union 5 after its parts 1 and 4, and the two options work independently.
    /// </summary>
    [Theory]
    [InlineData(false, false, "A C")]
    [InlineData(true, false, "None A C")]
    [InlineData(false, true, "A C AC")]
    [InlineData(true, true, "None A C AC")]
    public void FlagsAreSplitIntoValues(bool includeZero, bool includeUnions, string expected) =>
        Assert.Equal(expected, string.Join(' ', EnumUtils.GetFlags(Flags.AC, includeZero, includeUnions)));

    /// <summary>Represents a module that is not part of every program, so it can only be found by its name.</summary>
    public sealed class OptionalModule(int size)
    {
        public static string Folder => "here";

        /// <summary>
        /// Exposes the constructor argument, so the test can see that it arrived.
        /// </summary>
        public int Size => size;

        public static int Twice(int number) => number * 2;
    }
}
