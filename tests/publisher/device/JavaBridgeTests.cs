/*
 * Tests how a JavaBridge finds registered classes by name and passes static calls on to them. The
 * constructor registers an Adder, whose Invoke picks a result by method name, argument count and
 * argument types. The tests then call it through the handle from GetClass and check results,
 * exceptions and allocated memory.
 */
using Nexo.Tests;
using Outside.Phone;
using Xunit;

namespace Publisher.Tests.Device;

public class JavaBridgeTests
{
    private readonly JavaBridge _bridge = new();

    public JavaBridgeTests() => _bridge.Register("com.example.Adder", new Adder());

    [Fact]
    public void MethodsAreCalledByNameAndArgumentTypes()
    {
        // The class was registered with dots and is found with slashes, so both spellings name the
        // same class.
        var adder = _bridge.GetClass("com/example/Adder");

        Assert.Equal(5, adder.CallStatic<int>("add", 2, 3));
        Assert.Equal(5L, adder.CallStatic<long>("add", 2L, 3L));
        Assert.Equal(2.5, adder.CallStatic<double>("half", 5));
        Assert.True(adder.CallStatic<bool>("isAdder"));
        Assert.Null(adder.CallStatic<string>("nothing"));
    }

    [Fact]
    public void MissingClassesAndMethodsThrowAJavaException()
    {
        var adder = _bridge.GetClass("com.example.Adder");

        Assert.Throws<JavaException>(() => _bridge.GetClass("com.example.Other"));
        Assert.Throws<JavaException>(() => adder.GetStatic<string>("name"));

        // Neither arguments nor results are converted to other types.
        Assert.Throws<JavaException>(() => adder.CallStatic<int>("add", 2, 3L));
        // Two ints select the int addition, and its int result is then refused as a long.
        Assert.Throws<JavaException>(() => adder.CallStatic<long>("add", 2, 3));
        Assert.Throws<JavaException>(() => adder.CallStatic<bool>("nothing"));
    }

    [Fact]
    public void ACallAllocatesNoMemory()
    {
        var adder = _bridge.GetClass("com.example.Adder");

        // Converting the argument to an object would allocate memory during the call.
        object two = 2;

        Assert.Equal(0, AllocatedMemory.Measure(() => adder.CallStatic<int>("add", two, two)));
    }

    private sealed class Adder : JavaClass
    {
        /// <summary>
        /// The type patterns match exact boxed types: 2 and 3L fit neither "add" case and fall
        /// through to the base class, which ends in a JavaException.
        /// </summary>
        public override JavaValue Invoke(string method, ReadOnlySpan<object?> arguments) => (method, arguments.Length) switch
        {
            ("add", 2) when arguments is [int a, int b] => a + b,
            ("add", 2) when arguments is [long a, long b] => a + b,
            ("half", 1) when arguments is [int whole] => whole / 2.0,
            ("isAdder", 0) => true,
            ("nothing", 0) => JavaValue.None,
            _ => base.Invoke(method, arguments),
        };
    }
}
