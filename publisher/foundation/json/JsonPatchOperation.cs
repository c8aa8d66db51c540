/*
 * Converts JSON Patch documents to typed operations and back. When reading, JsonPatchOperationUtil
 * passes JsonPatchOperation.Parse to the list parser, and Parse picks the subclass by the "op"
 * member. When writing, it opens an array and lets each operation append its own object to the
 * same JsonFragment. The subclasses differ in their "op" name and in whether they carry a value, a
 * source path or neither, and the base class writes the shapes that several of them share.
 */
namespace Quenza.Core.JsonUtil;

/// <summary>An operation of a JSON Patch document (RFC 6902). Operations can be read and written, but not applied.</summary>
/// <param name="path">The JSON Pointer of the value to change.</param>
public abstract class JsonPatchOperation(string? path)
{
    /// <summary>
    /// Null if the parsed object had no "path" member. It is then written as JSON null.
    /// </summary>
    public string? Path { get; } = path;

    /// <summary>Reads an operation. Returns null for JSON null.</summary>
    public static JsonPatchOperation? Parse(JsonReader reader)
    {
        if (!reader.ReadObjectStart())
        {
            return null;
        }

        // Members can come in any order, so they are collected first and the operation is created
        // after the loop. A missing "op" leads to the exception at the end, while a missing
        // "path", "from" or "value" is passed on as null without a check.
        var op = "";
        string? path = null;
        string? from = null;
        JsonFragment? value = null;
        while (reader.ReadKey() is { } key)
        {
            switch (key.ToString())
            {
                case "op":
                    op = reader.ReadString()!.Value.ToString();
                    break;
                case "path":
                    path = reader.ReadString()!.Value.ToString();
                    break;
                case "from":
                    from = reader.ReadString()?.ToString();
                    break;
                case "value":
                    // Reads the value completely and serializes it again, so the fragment holds
                    // compact ASCII JSON whatever the layout of the input. A JSON null becomes a
                    // fragment with the text null, unlike a missing member, which leaves the
                    // variable null.
                    value = new JsonFragment(Json.Serialize(reader.ReadObject()));
                    break;
                default:
                    // The value of an unknown member must still be consumed, or the next ReadKey
                    // would start in the middle of it.
                    reader.IgnoreObject();
                    break;
            }
        }

        return op switch
        {
            "add" => new JsonPatchOperationAdd(path, value),
            "remove" => new JsonPatchOperationRemove(path),
            "replace" => new JsonPatchOperationReplace(path, value),
            "copy" => new JsonPatchOperationCopy(from, path),
            "move" => new JsonPatchOperationMove(from, path),
            "test" => new JsonPatchOperationTest(path, value),
            _ => throw new InvalidOperationException($"Unexpected operation type: {op}"),
        };
    }

    public JsonFragment ToJson()
    {
        var json = new JsonFragment();
        ToJson(json);
        return json;
    }

    /// <summary>Writes the operation as a JSON object.</summary>
    public abstract void ToJson(JsonFragment json);

    /// <summary>
    /// Needs a fragment even for JSON null, because JsonFragment.Write throws for a null reference.
    /// By then, the opening brace and the key have already been written.
    /// </summary>
    private protected void WriteWithValue(JsonFragment json, string op, JsonFragment? value)
    {
        json.ObjectBegin();
        json.Put("op", op);
        json.Put("path", Path);
        json.Put("value", value!);
        json.ObjectEnd();
    }

    /// <summary>
    /// Both paths are plain strings, so the compiler does not notice if they are swapped: "from" is
    /// the source and Path is the target.
    /// </summary>
    private protected void WriteWithFrom(JsonFragment json, string op, string? from)
    {
        json.ObjectBegin();
        json.Put("op", op);
        json.Put("from", from);
        json.Put("path", Path);
        json.ObjectEnd();
    }
}

public sealed class JsonPatchOperationAdd(string? path, JsonFragment? value) : JsonPatchOperation(path)
{
    public JsonFragment? Value { get; } = value;

    public override void ToJson(JsonFragment json) => WriteWithValue(json, "add", Value);
}

public sealed class JsonPatchOperationRemove(string? path) : JsonPatchOperation(path)
{
    /// <summary>
    /// Writes its own object, because the shared helpers would add a "value" or "from" member.
    /// </summary>
    public override void ToJson(JsonFragment json)
    {
        json.ObjectBegin();
        json.Put("op", "remove");
        json.Put("path", Path);
        json.ObjectEnd();
    }
}

public sealed class JsonPatchOperationReplace(string? path, JsonFragment? value) : JsonPatchOperation(path)
{
    public JsonFragment? Value { get; } = value;

    public override void ToJson(JsonFragment json) => WriteWithValue(json, "replace", Value);
}

/// <summary>
/// Takes the source before the target, in the same order as the call in Parse.
/// {"op":"copy","from":"/a","path":"/b"} gives From "/a" and Path "/b".
/// </summary>
public sealed class JsonPatchOperationCopy(string? from, string? path) : JsonPatchOperation(path)
{
    public string? From { get; } = from;

    public override void ToJson(JsonFragment json) => WriteWithFrom(json, "copy", From);
}

public sealed class JsonPatchOperationMove(string? from, string? path) : JsonPatchOperation(path)
{
    public string? From { get; } = from;

    public override void ToJson(JsonFragment json) => WriteWithFrom(json, "move", From);
}

public sealed class JsonPatchOperationTest(string? path, JsonFragment? value) : JsonPatchOperation(path)
{
    public JsonFragment? Value { get; } = value;

    public override void ToJson(JsonFragment json) => WriteWithValue(json, "test", Value);
}

/// <summary>Reads and writes complete JSON Patch documents.</summary>
public static class JsonPatchOperationUtil
{
    /// <summary>Parses a JSON Patch document. Returns null for JSON null.</summary>
    public static List<JsonPatchOperation?>? Parse(string json) =>
        JsonReaderUtils.ParseList(new JsonReader(json), JsonPatchOperation.Parse);

    public static JsonFragment ToJson(IReadOnlyList<JsonPatchOperation?>? operations)
    {
        var json = new JsonFragment();
        ToJson(operations, json);
        return json;
    }

    /// <summary>
    /// Appends to a fragment that the caller owns, so the document can be nested in other JSON. A
    /// null list is written as JSON null, but an empty list as [].
    /// </summary>
    public static void ToJson(IReadOnlyList<JsonPatchOperation?>? operations, JsonFragment json)
    {
        if (operations == null)
        {
            json.WriteNull();
            return;
        }

        json.ArrayBegin(operations.Count);
        foreach (var operation in operations)
        {
            // Parse can return null elements, but they cannot be written. The exception leaves the
            // array open in the fragment, after any earlier operations.
            ArgumentNullException.ThrowIfNull(operation);
            operation.ToJson(json);
        }

        json.ArrayEnd();
    }
}
